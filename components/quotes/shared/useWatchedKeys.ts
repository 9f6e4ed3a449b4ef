import { computed } from 'vue'
import { DEFAULT_KEY, useOptionalsStore } from '@/app_shell/store/optionals'
import { keyOf } from '@/dictionaries/identity/securities'

/** The key texts of the user's default watch list: lists show its securities in a colour of their own. */
export function useWatchedKeys() {
  const store = useOptionalsStore()
  return computed<ReadonlySet<string>>(
    () => new Set(store.data[DEFAULT_KEY]?.items.map((item) => keyOf(item))),
  )
}
