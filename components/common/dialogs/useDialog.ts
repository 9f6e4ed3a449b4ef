import { keepTabInside } from './keepTabInside'
import { type DialogFocusOptions, useDialogFocus } from './useDialogFocus'
import { useEscapeFromControls } from './useEscapeFromControls'

export interface DialogOptions extends Partial<DialogFocusOptions> {
  dialog: () => HTMLElement | null
  /** Nothing behind the dialog can be used: Tab stays inside. */
  coversPage?: () => boolean
  /** Leaves a key to the page around the dialog. */
  leaves?: (event: KeyboardEvent) => boolean
  /** By Escape. */
  close: () => void
  /** By Enter. */
  accept?: () => void
  /** What has the keyboard when Enter accepts. By default, only the dialog itself does. */
  acceptsFrom?: (target: HTMLElement) => boolean
}

/** Gives a dialog the keyboard and its keys, and takes both back when it goes. Answers its listeners. */
export function useDialog({
  dialog,
  isShown = () => true,
  takesFocus = () => true,
  coversPage = () => true,
  leaves = () => false,
  close,
  accept,
  acceptsFrom = (target) => target === dialog(),
}: DialogOptions) {
  function keydown(event: KeyboardEvent) {
    if (coversPage()) keepTabInside(event, dialog()!)
    if (leaves(event)) return
    event.stopPropagation()
    // A key that is still held was meant for what opened the dialog, or lay over it.
    if (event.repeat) return
    const target = event.target as HTMLElement
    if (event.key === 'Escape') close()
    if (event.key !== 'Enter' || !accept || !acceptsFrom(target)) return
    // Enter would else also press the button that gets the focus back.
    event.preventDefault()
    // A field may tell its value only when it is left.
    dialog()?.focus()
    accept()
    // What is refused is corrected there.
    if (document.activeElement === dialog()) target.focus()
  }

  useEscapeFromControls(dialog, keydown)
  return { ...useDialogFocus({ dialog, isShown, takesFocus }), keydown }
}
