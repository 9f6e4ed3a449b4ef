import { isTextField } from '@/app_shell/keys/typing'

const PRESSING = /^(Enter| |Escape|Home|End|Page.*|Arrow.*)$/

/**
 * For a bar with fields: what is typed into them and what presses its buttons stays there. A button keeps the keyboard
 * once it was pressed, and from there all other keys belong to the terminal.
 */
export function keepBarKeys(event: KeyboardEvent) {
  if (isTextField(event.target) || PRESSING.test(event.key)) event.stopPropagation()
}
