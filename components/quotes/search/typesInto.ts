import { isTextField, isTyped } from '@/app_shell/keys/typing'

/** In a dialog that covers the page, a code that is typed on a row or a button is meant for the dialog's search. */
export function typesInto(search: { begin(key: string): unknown } | null, event: KeyboardEvent) {
  if (!isTyped(event) || isTextField(event.target)) return
  // The field has the keyboard by the time that the engine types the key, and would get it twice.
  event.preventDefault()
  void search?.begin(event.key)
}
