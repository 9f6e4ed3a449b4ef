/*
 * Describes three boards of commodity spreads that differ only in caption and market code.
 * `family` gives each a single titled tab and the same category, menu and highlighting, so a
 * change there reaches all three.
 */
import type { BoardDescription } from '@/components/screens/boards/description'
import { products } from '@/components/screens/boards/lookups'
import { rightMenuIds } from '@/components/screens/boards/members'

const family = (name: string, marketCode: string): BoardDescription => ({
  tabs: [{ name, list: products(marketCode) }],
  isTitled: true,
  params: { category: 2060, prodNameWidth: 140 },
  options: { rightMenuIds },
  highlight: 'ifMarked',
})

/** The spreads that the servers work out from two futures each. */
export const HotInterestArbitrageQuote = {
  inlandInterestArbitrage: family('国内跨期套利', 'TQRM-SPD'),
  abroadInterestArbitrage: family('国内外套利', 'TQRM-DIS'),
  straddleInterestArbitrage: family('国内跨品种套利', 'TQRM-IPS'),
}
