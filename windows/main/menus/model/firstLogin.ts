import { shallowRef } from 'vue'
import { hasHomeFunction, hasMenuFunction } from './editors'
import { userMarks } from './userMarks'

/** In the order in which they run. Each points at the header's button with its `mark`. */
const tours = [
  {
    mark: 'custom-home',
    title: '自定义首页',
    description: '点击可以快速进入自定义首页操作。',
    placement: 'left',
    isOffered: hasHomeFunction,
    seen: userMarks('hasLoggedHomeuser'),
  },
  {
    mark: 'scene-menu-entry',
    title: '自定义菜单',
    description: '点击可进行自定义菜单操作。',
    placement: 'bottom',
    isOffered: hasMenuFunction,
    seen: userMarks('hasLoggedMenuuser'),
  },
] as const

export type Tour = Omit<(typeof tours)[number], 'isOffered' | 'seen'> & { markShown: () => void }

/** For what the user meets for the first time. */
export const dueTours = shallowRef<Tour[]>([])

export function checkFirstLogin(userId: string) {
  dueTours.value = tours
    .filter(({ isOffered, seen }) => isOffered.value && !seen.has(userId))
    .map(({ isOffered: _, seen, ...tour }) => ({ ...tour, markShown: () => seen.add(userId) }))
}

export function resetTours(userId: string) {
  for (const { seen } of tours) seen.remove(userId)
  checkFirstLogin(userId)
}
