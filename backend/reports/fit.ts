/** How well texts fit a word: whole ones before beginnings, beginnings before parts; 0 for not at all. */
export function fitOf(texts: readonly string[], word: string): number {
  if (texts.includes(word)) return 3
  if (texts.some((one) => one.startsWith(word))) return 2
  return texts.some((one) => one.includes(word)) ? 1 : 0
}
