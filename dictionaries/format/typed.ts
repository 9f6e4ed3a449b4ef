/**
 * A code or a number in the usual characters, where an input method has written it in its full width: "６００５１９".
 * Names stay as they are; some securities have such letters in theirs.
 */
export const inUsualWidth = (typed: string) =>
  /\p{Script=Han}/u.test(typed) ? typed : typed.normalize('NFKC').replaceAll('。', '.')

/** A number as `Number` reads it: a comma parts thousands where three digits follow it, and is a point elsewhere. */
export function plainNumber(typed: string) {
  const usual = inUsualWidth(typed)
  return /^\s*-?[1-9]\d{0,2}(,\d{3})+(\.\d*)?\s*$/.test(usual)
    ? usual.replaceAll(',', '')
    : usual.replace(/^(\s*-?\d*),(\d+\s*)$/, '$1.$2')
}
