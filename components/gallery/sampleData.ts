/*
 * Makes up the figures and sectors that the gallery's widgets show, by arithmetic on row, column
 * and index, so that each visit gives the same ones. `quoteRows` builds its rows from `quoteCell`,
 * whose column numbers follow the order of `columns`: number, name, then one per caption. The
 * sectors are built once when the module loads, and `sectorServices` answers from that one list.
 */
import type { CSSProperties } from 'vue'
import type { Sector } from '@/components/common/host'
import type { QuoteTableCell, QuoteTableColumn } from '@/components/common/table/quoteTable'
import { colorOfSign } from '@/dictionaries/format/fields'

const names = [
  '浦发银行',
  '招商银行',
  '贵州茅台',
  '中国平安',
  '宁德时代',
  '比亚迪',
  '工商银行',
  '长江电力',
]
const captions = [
  '最新',
  '涨幅%',
  '涨跌',
  '成交量',
  '成交额<br>(万元)',
  '开盘',
  '最高',
  '最低',
  '昨收',
  '换手%',
]

/**
 * `flex: 'none'` holds the column at its width, which the next frozen column's `left` counts on.
 */
const frozen = (left: string, width: string): CSSProperties => ({
  position: 'sticky',
  left,
  width,
  flex: 'none',
})

/**
 * The name column starts at 60px because the number column is 60px wide: change both together.
 * Captions become `field0` to `field9`, so `field0` is column 2 for `quoteCell`.
 */
export const columns: QuoteTableColumn[] = [
  { id: 'number', name: '序', canRecover: true, commonStyle: frozen('0px', '60px') },
  { id: 'name', name: '名称', canSort: true, commonStyle: frozen('60px', '90px') },
  ...captions.map((name, index) => ({
    id: `field${index}`,
    name,
    canSort: true,
    commonStyle: { width: '88px', textAlign: 'right' as const },
  })),
]

/** A price that looks like one and is the same on every visit. */
const price = (row: number, column: number) => 8 + ((row * 37 + column * 91) % 400) / 10

export function quoteCell(row: number, column: number): QuoteTableCell {
  if (column === 0) return { content: row + 1 }
  if (column === 1) return { content: names[row % names.length], class: 'number' }
  // Runs from -10 to 10 and decides the colour alone, apart from the price. Row 0, column 2 gives
  // 14 - 10 = 4, beside a price of 26.20.
  const change = ((row * 13 + column * 7) % 21) - 10
  return { content: price(row, column).toFixed(2), class: colorOfSign(change) }
}

/** Rows of plain cells. The figures repeat themselves, so that many rows are made in no time. */
export function quoteRows(count: number) {
  const figures = Array.from({ length: 420 }, (_, row) =>
    Array.from({ length: columns.length - 1 }, (_, column) => quoteCell(row, column + 1)),
  )
  // Rows 420 apart share the same cell objects, so a change to one shows in the other. The number
  // cell is made anew for each row.
  return Array.from({ length: count }, (_, row) => [
    quoteCell(row, 0),
    ...figures[row % figures.length]!,
  ])
}

const industries = ['金融', '科技', '医药', '消费', '能源', '材料']

/** Three levels of sectors: 1 to 6, 10 to 69, 100 to 699. */
const sectors = industries.flatMap((name, index) => {
  const id = index + 1
  const sector = (sectornum: number, parentsectornum: number, prod_name: string): Sector => ({
    sectornum,
    parentsectornum,
    prod_name,
  })
  // Ids carry their parent as leading digits: sector 2 has children 20 to 29, and 23 has 230 to
  // 239. The top level has parent 0.
  const children = Array.from({ length: 10 }, (_, child) => id * 10 + child)
  return [
    sector(id, 0, name),
    ...children.map((child) => sector(child, id, `${name}${child}`)),
    ...children.flatMap((child) =>
      Array.from({ length: 10 }, (_, leaf) =>
        sector(child * 10 + leaf, child, `${name}${child * 10 + leaf}`),
      ),
    ),
  ]
})

export const sectorServices = {
  // Ids are compared strictly: 0 finds the six industries, the text '0' finds nothing.
  sectorChildren: async (id: unknown) =>
    sectors.filter(({ parentsectornum }) => parentsectornum === id),
  sectorInfo: async (id: unknown) => sectors.find(({ sectornum }) => sectornum === id),
  // A name holds its parent's name up to the digits, so '科技23' finds that sector and its ten
  // children.
  findSectors: async (text: string) => sectors.filter(({ prod_name }) => prod_name.includes(text)),
}
