import { onMounted, onScopeDispose, ref } from 'vue'
import { host } from '../host'

/** The operating system whose layout a title bar follows, and whether its window fills the screen. */
export function useWindowFrame(tracksFullScreen: () => boolean) {
  const platform = ref('')
  const fullScreen = ref(false)
  let stop = () => {}

  host.platform().then(
    (name) => (platform.value = name),
    () => {}, // Without an answer the bar keeps the layout it started with.
  )
  onMounted(() => {
    if (tracksFullScreen()) stop = host.watchFullScreen((full) => (fullScreen.value = full))
  })
  onScopeDispose(() => stop())

  return { platform, fullScreen }
}
