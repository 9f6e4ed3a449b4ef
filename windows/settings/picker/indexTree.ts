import type { MarqueeIndex } from '@/app_shell/store/settings'
import { bondIndex, globalIndex, indexStock } from '@/dictionaries/codes/indices'
import type { ListedSecurity } from '@/dictionaries/codes/securities'

export interface IndexGroup {
  id: number
  title: string
  isExpand: boolean
  children: MarqueeIndex[]
}

/** The default list, with the ids that stored settings know. */
const defaults = new Map([
  ['000001.XSHG', 2],
  ['399001.XSHE', 3],
  ['399006.XSHE', 6],
  ['000688.XSHG', 5],
])

/** Ids are stored, so they follow from the code and not from a position in the lists. */
const idOf = (key: string) =>
  defaults.get(key) ?? [...key].reduce((id, letter) => (id * 131 + letter.charCodeAt(0)) % 1e12, 1)

function toEntry(index: ListedSecurity): MarqueeIndex {
  const { prod_code, finance_mic, hq_type_code = 'MRI', prod_name = prod_code } = index
  const id = idOf(`${prod_code}.${finance_mic}`)
  const shown = { title: prod_name, checked: false, disabled: false }
  return { prod_code, finance_mic, hq_type_code, prod_name, id, ...shown }
}

const groups: [title: string, indices: readonly ListedSecurity[]][] = [
  ['沪深京指数', indexStock],
  ['香港指数', globalIndex.find(({ name }) => name === '香港市场')?.commonIndex ?? []],
  ['债券指数', bondIndex.flatMap(({ commonIndex = [] }) => commonIndex)],
]

/** All that the marquee can show. */
export const indexTree = (): IndexGroup[] =>
  groups.map(([title, indices], i) => ({
    id: 101 + i,
    title,
    isExpand: i === 0,
    children: indices.map(toEntry),
  }))

export function defaultIndices() {
  const entries = indexStock.map(toEntry)
  return [...defaults.values()].map((wanted) => entries.find(({ id }) => id === wanted)!)
}
