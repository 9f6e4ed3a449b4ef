import type { RouteLocationNormalized } from 'vue-router'
import { useRootStore } from '../store/root'
import { logFailure } from '../utils/logFailure'

/** Reads the settings before a view can store defaults over them: after a sign-in, and after a reload as well. */
export async function loadUserSettings(to: RouteLocationNormalized, from: RouteLocationNormalized) {
  if (to.name === 'Login' || to.name === from.name) return
  try {
    await useRootStore().initSettingState()
  } catch (error) {
    logFailure("the user's settings were not read", error)
  }
}
