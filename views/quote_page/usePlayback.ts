import { computed, ref, watch } from 'vue'
import { useShortcutKeyStore } from '@/app_shell/store/shortcutKey'
import { panelNamed } from '@/components/quotes/detail/panels'

/** A past day that is played again takes the place of the whole page, until the user wants to see quotes. */
export function usePlayback(onReturn: () => void) {
  const store = useShortcutKeyStore()
  const isWanted = ref(false)
  const playback = computed(() => (isWanted.value ? panelNamed('quote-playback') : undefined))
  watch(
    () => store.goBackQuote,
    (goesBack) => {
      if (!goesBack) return
      store.setGoBackQuote(false)
      if (!isWanted.value) return
      isWanted.value = false
      onReturn()
    },
    { immediate: true },
  )
  return { playback, play: () => void (isWanted.value = true) }
}
