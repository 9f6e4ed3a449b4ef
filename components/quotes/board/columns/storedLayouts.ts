import { boardFieldService } from '@/app_shell/records/boardLayouts'

let isLoaded = false
let loading: Promise<void> | undefined

async function load() {
  try {
    await boardFieldService.getTableFields()
    isLoaded = true
  } catch {
    // Whoever opens the next board asks again.
    loading = undefined
  }
}

/** The user's layouts, while they are still on their way: the first boards open before they are there. */
export const awaitedLayouts = () => (isLoaded ? undefined : (loading ??= load()))
