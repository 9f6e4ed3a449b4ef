/**
 * A code or a number in the usual characters, where an input method has written it in its full width: "６００５１９".
 * Names stay as they are; some securities have such letters in theirs.
 */
export const inUsualWidth = (typed: string) =>
  /\p{Script=Han}/u.test(typed) ? typed : typed.normalize('NFKC').replaceAll('。', '.')
