import { nextTick, onBeforeUnmount, onMounted, watch } from 'vue'

/** Where the focus was before it came into a dialog, the latest first. */
const origins = new WeakMap<Element, HTMLElement[]>()

export interface DialogFocusOptions {
  dialog: () => HTMLElement | null
  isShown: () => boolean
  /** Whether the dialog takes the focus when it is shown, so that the page's hot keys stay quiet. */
  takesFocus: () => boolean
}

/** Keeps the keyboard in a dialog, and gives it back when that goes. Answers the dialog's listeners. */
export function useDialogFocus({ dialog, isShown, takesFocus }: DialogFocusOptions) {
  function remember(origin: EventTarget | null) {
    const own = dialog()
    if (!own || !(origin instanceof HTMLElement) || own.contains(origin)) return
    // Shown together with the dialog that holds it, it must not hand the keyboard to the page behind that one.
    const host = own.parentElement?.closest<HTMLElement>('[role="dialog"]')
    const known = origins.get(own) ?? []
    if (host && !host.contains(origin)) return void origins.set(own, known.length ? known : [host])
    // Another dialog may have gone by then; one that was opened in here only leads back to it.
    const around = origin.closest<HTMLElement>('[role="dialog"]') ?? origin
    const elements = new Set([origin, around, ...(origins.get(around) ?? []), ...known])
    origins.set(
      own,
      [...elements].filter((element) => element.isConnected && !own.contains(element)),
    )
  }

  /** A field that has taken the focus already keeps it. */
  async function take() {
    await nextTick()
    if (!isShown() || !takesFocus() || dialog()?.contains(document.activeElement)) return
    remember(document.activeElement)
    dialog()?.focus()
  }

  function giveBack() {
    const own = dialog()
    if (!own) return
    const isFree = () =>
      own.contains(document.activeElement) || document.activeElement === document.body
    for (const origin of origins.get(own) ?? []) if (isFree()) origin.focus({ preventScroll: true })
    origins.delete(own)
  }

  /** A button that its own press removes or switches off would leave the keyboard to the page behind. */
  async function keep({ target }: FocusEvent) {
    await nextTick()
    const left = target as HTMLElement
    const isLost = !left.isConnected || left.matches(':disabled')
    if (isLost && isShown() && document.activeElement === document.body) dialog()?.focus()
  }

  onMounted(take)
  watch(isShown, (shown) => (shown ? take() : giveBack()))
  onBeforeUnmount(giveBack)

  return {
    focusin: ({ relatedTarget }: FocusEvent) => remember(relatedTarget),
    focusout: keep,
  }
}
