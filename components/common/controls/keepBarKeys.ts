/** Where a key types: boxes to tick and radio buttons are only pressed. */
export const TEXT_FIELDS =
  'input:not([type=checkbox], [type=radio]), textarea, select, [contenteditable]'

const PRESSING = /^(Enter| |Escape|Home|End|Page.*|Arrow.*)$/

/**
 * For a bar with fields: what is typed into them and what presses its buttons stays there. A button keeps the keyboard
 * once it was pressed, and from there all other keys belong to the terminal.
 */
export function keepBarKeys(event: KeyboardEvent) {
  if ((event.target as Element).closest(TEXT_FIELDS) || PRESSING.test(event.key))
    event.stopPropagation()
}
