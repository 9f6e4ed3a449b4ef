import { computed, inject, provide, reactive, type InjectionKey } from 'vue'

/** What the panels of a view know of it. */
export interface RootParams {
  /** The user sees the view: live quotes, timers and page-wide keys are for that time only. */
  readonly isActive: boolean
}

const rootParams: InjectionKey<RootParams> = Symbol('rootParams')

/** The activity of the view that a panel stands on. Without a view it is always in use. */
export const useViewActivity = () => inject(rootParams, { isActive: true })

/**
 * Tells all panels below whether the user sees them. The main window does so for every view; a view needs it only for
 * panes of its own that come and go, and they count as seen only while the view itself is.
 */
export function provideViewActivity(isShown: () => boolean): RootParams {
  const enclosing = useViewActivity()
  const own = reactive({ isActive: computed(() => enclosing.isActive && isShown()) })
  provide(rootParams, own)
  return own
}
