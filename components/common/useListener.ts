import { onScopeDispose } from 'vue'

type Events = WindowEventMap & DocumentEventMap

/** Hears an event of the page for as long as the component lives. */
export function useListener<Type extends keyof Events>(
  target: EventTarget,
  type: Type,
  handler: (event: Events[Type]) => void,
  options?: boolean | AddEventListenerOptions,
) {
  const listener = handler as EventListener
  target.addEventListener(type, listener, options)
  onScopeDispose(() => target.removeEventListener(type, listener, options))
}
