import { boardFieldService } from '@/app_shell/records/boardLayouts'

let loading: Promise<void> | undefined

/** Settles once the user's layouts are there: they are still on their way when the first boards open. */
export function storedLayouts(): Promise<void> {
  loading ??= boardFieldService.getTableFields().catch(() => {
    // Whoever opens the next board asks again.
    loading = undefined
  })
  return loading
}
