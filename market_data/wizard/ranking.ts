/*
 * Finds the hot keys whose code or description contains the typed text and puts the nearest first.
 * Each candidate gets four numbers, of which the smaller is the better, and they are compared in
 * turn until two differ. The list is cut to the wanted count after sorting, so the best are never
 * lost.
 */
import type { ShortcutItem, Shortcuts } from '@/contract/services/market'

/**
 * The last tie is settled by code as text, so 603 comes before 61. Codes are object keys and thus
 * never equal.
 */
const byRank = (a: ShortcutItem, b: ShortcutItem) =>
  a.sortMatchNum - b.sortMatchNum ||
  a.sortMarketNum - b.sortMarketNum ||
  a.sortPriorityNum - b.sortPriorityNum ||
  a.sortFuzzyNum - b.sortFuzzyNum ||
  (a.prod_code < b.prod_code ? -1 : 1)

const enum Match {
  Whole = 1,
  Part = 2,
  None = 3,
}

function matchOf(text: string, searched: string, key: string): Match {
  if (!searched.includes(key)) return Match.None
  return text === key ? Match.Whole : Match.Part
}

/** The nearer the match to the end of a number, or to the start of a word, the better. */
function rank(code: string, name: string, key: string) {
  const upperName = name.toUpperCase()
  const byCode = matchOf(code, code, key)
  // A whole match of the code cannot be bettered, so the name is not looked at.
  const byName = byCode === Match.Whole ? Match.None : matchOf(name, upperName, key)
  const sortMatchNum = Math.min(byCode, byName)
  if (sortMatchNum === Match.None) return undefined
  // For "6", code 86 gets 2 - 1 = 1, 60 gets 2 and 603 gets 3, so 86 leads.
  const order =
    byCode !== Match.None && /^\d/.test(code)
      ? { sortPriorityNum: 1, sortFuzzyNum: code.length - code.lastIndexOf(key) }
      : byName !== Match.None
        ? { sortPriorityNum: 2, sortFuzzyNum: upperName.indexOf(key) }
        : { sortPriorityNum: 4, sortFuzzyNum: code.indexOf(key) }
  return { sortMatchNum, sortMarketNum: 0, ...order }
}

/** The hot keys that fit what was typed, the best first. */
export function findShortcuts(shortcuts: Shortcuts, input: string, count: number): ShortcutItem[] {
  const key = input.toUpperCase()
  return Object.entries(shortcuts)
    .flatMap(([code, { desc = '' }]): ShortcutItem[] => {
      const match = rank(code, desc, key)
      const shown = { prod_code: code, display_prod_code: code, prod_name: desc }
      return match ? [{ ...shown, type: 'shortcuts', ...match }] : []
    })
    .sort(byRank)
    .slice(0, count)
}
