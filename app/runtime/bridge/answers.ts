/** The answers by key, the one without a key, and the one for any other key. */
export interface AnswerTable {
  answers: Record<string, unknown>
  none?: unknown
  other?: unknown
}

export function answerFrom({ answers, none, other }: AnswerTable, key?: string) {
  if (!key) return none
  return Object.hasOwn(answers, key) ? answers[key] : other
}
