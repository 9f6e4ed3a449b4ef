/*
 * Checks the field tables against one another: board columns must be on offer in the editor's
 * master list, panel sets must follow from a security's type and marker, and a comparison base
 * must be a known field or a number. The cell tests draw with a factory that returns plain text,
 * so they need no page.
 */
import { describe, expect, it } from 'vitest'
import { quoteBoardTableFields } from './boardColumns'
import { boardFieldSets, findBoardSet } from './boardSets'
import { renderBidAskPair, watchCells } from './cells'
import { quotePanelFields } from './panelFields'
import { snapshotFields } from './snapshot'

const master = new Set(quoteBoardTableFields.map(({ id, name }) => `${id} ${name}`))

describe('board columns', () => {
  it('are known by id and caption together', () => {
    expect(master.size).toBe(quoteBoardTableFields.length)
  })

  it('of boards that users edit are all on offer in the editor', () => {
    const boards = [1010, 1030, 1050, 2000, 3010, 4000, 5000, 5030, 6000, 7000, 8010, 9000]
    // Keeps the columns themselves, not a count, so that a failure names them. A column whose id
    // is known but whose caption differs from the master's fails too.
    const unknown = [...boards, 'optional' as const].flatMap((category) =>
      findBoardSet(category).fields.filter(({ id, name }) => !master.has(`${id} ${name}`)),
    )
    expect(unknown).toEqual([])
  })

  it('have a caption each but the row number', () => {
    const nameless = boardFieldSets.flatMap(({ fields }) => fields).filter(({ name }) => !name)
    expect(new Set(nameless.map(({ id }) => id))).toEqual(new Set(['index']))
  })

  it.each([
    [8030, '一般债券'],
    [2002.1, '商品报价-中金所国债期货'],
    [2002, '商品报价 / 国内期股联动'],
    [2010, '股票'],
    [0, '全量'],
    ['optional' as const, '自选股'],
  ])('of %s are those of %s', (category, desc) => {
    expect(findBoardSet(category).category.desc).toBe(desc)
  })
})

describe('panel fields', () => {
  const shown = (finance_mic: string, hq_type_code: string, marker?: bigint) =>
    quotePanelFields({ finance_mic, hq_type_code }, marker).map(({ id }) => id)

  it('serve the national equities exchange and convertible bonds', () => {
    // Six head fields, four of turnover and ten of the set's own make 20.
    expect(shown('NEEQ', 'ER')).toHaveLength(20)
    expect(shown('XSHG', 'D.CCF')).toContain('vol_ratio')
  })

  it('follow the marker of an exchange bond', () => {
    expect(shown('XSHG', 'D.CBF')).not.toContain('vol_ratio')
    // Bit 46 needs a bigint: a shift of plain numbers takes its count modulo 32, so 1 << 46 would
    // set bit 14.
    expect(shown('XSHG', 'D.CBF', 1n << 46n)).toContain('vol_ratio')
  })

  it('are those of a currency pair for matched trades', () => {
    expect(shown('FXCFES', 'FSRC')).toEqual(shown('FXCFES', 'FSRX'))
  })
})

it('compares with fields that exist, or with a number', () => {
  const bases = [...snapshotFields.values()].flatMap(({ base }) => base ?? [])
  expect(bases.filter((base) => !snapshotFields.has(base) && Number.isNaN(Number(base)))).toEqual(
    [],
  )
})

describe('cells', () => {
  // Flattening prints a class given as a list or as one string alike: 5 with ['increase'] becomes
  // "5|increase", while a missing class leaves "/|".
  const element = (_tag: string, { class: style }: { class?: string | string[] }, text: string) =>
    [text, style ?? ''].flat().join('|')

  it('show the watch list in its colour', () => {
    const cells = watchCells(({ prod_code }) => prod_code === 'USDCNY.T')
    const column = { finance_mic: 'FXCFES', hq_type_code: 'FSRH', display_prod_code: 'USDCNY' }
    const draw = (prod_code: string) =>
      cells.renderWatchCode(element, { column: { ...column, prod_code } })
    expect(draw('USDCNY.T')).toBe('USDCNY|optional-color')
    // The lookup goes by prod_code but the text is display_prod_code, so both draws print USDCNY
    // and differ in colour alone.
    expect(draw('EURCNY.T')).toBe('USDCNY|')
  })

  it('colour each side of a spread', () => {
    const column = { buy_px: -12, sell_px: 5, unit: ' BP', buyDownColor: true, sellUpColor: true }
    expect(renderBidAskPair(element, { column })).toEqual([
      '-12|decrease',
      '/|',
      '5|increase',
      ' BP|',
    ])
  })
})
