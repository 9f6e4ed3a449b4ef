/*
 * Keeps the candidates to search and answers a typed text with the best of them. An init prepares
 * the records once, so that a search has only to compare texts: matcher grades each candidate
 * whose label is not filtered out, byRank sorts the matches, and toItem writes the grades into the
 * items. New lists gather apart from those in use and replace them together when the last message
 * comes.
 */
import type { WizardItem } from '@/contract/services/market'
import { type Candidate, plainLetters, productCandidate, shortcutCandidate } from './candidates'
import type { WizardInitMessage, WizardSearchMessage } from './messages'

/** How well a candidate fits: less is better, in each of the three numbers. */
interface Match {
  candidate: Candidate
  level: number
  priority: number
  fuzzy: number
}

const firstIf = (isBetter: boolean) => (isBetter ? 1 : 2)

/** The last of code, name and initials that fits says how well; the first says in which way. */
function matcher(typed: string) {
  // Codes and names are compared in upper case as typed, initials in the plain lower case in which
  // candidates store theirs. Full-width ＴＣＬ therefore finds the initials "tcl" but not the code
  // TCL.
  const [upper, lower] = [typed.toUpperCase(), plainLetters(typed)]
  const holdsKey = (initials: string) => initials.includes(lower)

  return (candidate: Candidate): Match | undefined => {
    const { prod_code: code, prod_name: name, jp } = candidate.record
    const [byCode, byName] = [code.includes(upper), name.includes(upper)]
    const initials = jp.find(holdsKey)
    if (!byCode && !byName && initials === undefined) return undefined

    // Initials outweigh the name here, and the name outweighs the code; the priority below is
    // chosen the other way round.
    const isWhole = initials === undefined ? (byName ? name : code) === upper : initials === lower
    const match = (priority: number, isNear: boolean) => ({
      candidate,
      level: firstIf(isWhole),
      priority,
      fuzzy: firstIf(isNear),
    })
    // A code that starts with a digit is near when it ends in the key, as 01810 does for "810";
    // other codes must start with it.
    if (byCode)
      return /^\d/.test(code) ? match(1, code.endsWith(upper)) : match(4, code.startsWith(upper))
    return byName ? match(2, name.startsWith(typed)) : match(3, initials!.startsWith(lower))
  }
}

/**
 * Codes that are no numbers give NaN in the last difference; the 0 makes them equal, and they keep
 * their order.
 */
const byRank = (a: Match, b: Match) =>
  a.level - b.level ||
  a.candidate.rank - b.candidate.rank ||
  a.priority - b.priority ||
  a.fuzzy - b.fuzzy ||
  a.candidate.number - b.candidate.number ||
  0

const toItem = ({ candidate: { record, rank, label }, level, priority, fuzzy }: Match) =>
  ({
    ...record,
    sortMatchNum: level,
    sortMarketNum: rank,
    sortPriorityNum: priority,
    sortFuzzyNum: fuzzy,
    display_prod_code: record.prod_code,
    categroyName: label,
  }) as WizardItem

/** The lists of the last whole init, and the search through them. */
export function createWizardSearch() {
  let products: Candidate[] = []
  let hotKeys: Candidate[] = []
  let coming: Candidate[][] = []

  return {
    init({ productDatas, shortcutsDatas = [], hasMore }: WizardInitMessage) {
      coming.push(productDatas.map(productCandidate))
      // Hot keys sent along with hasMore are not read; they belong in the closing message.
      if (hasMore) return
      products = coming.flat()
      hotKeys = shortcutsDatas.map(shortcutCandidate)
      coming = []
    },

    search({ data, count, shortcuts, filterMarket }: WizardSearchMessage): WizardItem[] {
      const matchOf = matcher(data)
      const matches: Match[] = []
      for (const candidate of shortcuts ? hotKeys.concat(products) : products) {
        const match = filterMarket.includes(candidate.label) ? undefined : matchOf(candidate)
        if (match) matches.push(match)
      }
      // The cut must follow the sorting, as the best match may stand anywhere in the lists.
      return matches.sort(byRank).slice(0, count).map(toItem)
    },
  }
}
