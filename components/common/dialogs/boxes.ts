import ConfirmBox from './ConfirmBox.vue'
import MessageBox from './MessageBox.vue'
import NameInputBox from './NameInputBox.vue'
import { openBox } from './openBox'

/** Shows a message until the user closes it or `time` seconds are over, then calls `ok`. */
export function showMessageBox(options: {
  message?: string
  time?: number
  ok?: () => void
  templateTitle?: string
}) {
  const { ok, ...props } = options
  return { close: openBox(MessageBox, props, ok).close }
}

export { showMessageBox as openMessageBox }

/** Asks for the name of a template that none of `existsNames` has yet. */
export function showNameInputBox(
  options: {
    title?: string
    input?: string
    existsNames?: string[]
    onOk?: (name: string) => void
  } = {},
) {
  const { close, exposed } = openBox(NameInputBox, options)
  return { close, changeTips: exposed.changeTips as (text: string) => void }
}

/** Asks a question that can be taken back. */
export function showConfirmBox(options: {
  title?: string
  message: string
  onOk?: () => void
  onCancel?: () => void
}) {
  return { close: openBox(ConfirmBox, options).close }
}

/** Says a sentence, or with the type "confirm" asks for agreement: only that is answered by `ok`. */
export function showTip(
  { type = '', tip = '' }: { type?: string; tip?: string },
  ok?: () => void,
  cancel?: () => void,
) {
  const isQuestion = type === 'confirm'
  const options = { message: tip, cancelShow: isQuestion, onOk: isQuestion ? ok : undefined }
  openBox(ConfirmBox, { ...options, onCancel: cancel })
}
