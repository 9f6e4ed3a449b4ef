import { ref } from 'vue'
import { hasHomeFunction, hasMenuFunction } from './editors'
import { userMarks } from './userMarks'

/** The user meets the custom home page, or the scene menus, for the first time: time for a guided tour. */
export const firstLoginHome = ref(false)
export const firstLoginMenu = ref(false)

const tours = [
  { isFirst: firstLoginHome, isOffered: hasHomeFunction, seen: userMarks('hasLoggedHomeuser') },
  { isFirst: firstLoginMenu, isOffered: hasMenuFunction, seen: userMarks('hasLoggedMenuuser') },
]

export function checkAndMarkFirstLogin(userId: string) {
  for (const { isFirst, isOffered, seen } of tours) {
    isFirst.value = isOffered.value && !seen.has(userId)
    if (isFirst.value) seen.add(userId)
  }
}
