/*
 * Checks the lists behind indices, plates and blocks against one stopped market, and checks that
 * prices follow what they depend on. The helpers reduce both kinds of list to keys, so that a
 * plate and a block can be compared directly. The market is shared by the tests and keeps the
 * prices that they set, so a test that moves one reads its starting price first.
 */
import { describe, expect, it } from 'vitest'
import { otherIndexPlate } from '@/dictionaries/codes/otherIndexPlates'
import { blockMembers } from '../../../../quote/blocks'
import { changeDiagram } from '../../../../quote/extras/changes'
import { sectorComponents } from '../../../../reports/plates'
import { stoppedMarket } from '../../../../testing/market'
import { keyOf } from '../../../security'

const { source, market, sectors, securityOf, read, setPrice } = stoppedMarket({
  date: 20261225,
  securities: 2000,
})
const { universe } = market

/**
 * Takes one id or an array of them: flat() makes both an array, and join() sends them as a single
 * request, such as "1702001,1702002,1702003".
 */
const ofPlates = (ids: unknown) =>
  (sectorComponents(source, { ParentCode: [ids].flat().join() }) as { hscode: string }[]).map(
    ({ hscode }) => hscode,
  )
const ofBlocks = (codes: string) =>
  codes.split(',').flatMap((code) => blockMembers(source, code).map(keyOf))

describe('families of indices', () => {
  it.each([1701001, 1701002, 1701003, 1701026])('%i is parted into lists of its own', (family) => {
    // The last entry stands for the whole family and is read separately below, so it must stay
    // last in the dictionary.
    const lists = otherIndexPlate[family]!.slice(0, -1)
    for (const { sectornum, blockcode } of lists) {
      expect(ofPlates(sectornum)).not.toEqual([])
      // Arrays are compared with their order, so block and plate must list the same keys in the
      // same sequence.
      if (blockcode) expect(ofBlocks(blockcode)).toEqual(ofPlates(sectornum))
    }
    const listed = lists.flatMap(({ sectornum }) => ofPlates(sectornum))
    // A key in two lists, or twice in one, would make the set smaller than the array.
    expect(new Set(listed).size).toBe(listed.length)
    const all = ofPlates(otherIndexPlate[family]!.at(-1)!.sectornum)
    expect(all).toEqual(expect.arrayContaining(listed))
    expect(all.filter((key) => !sectors.membersOf(securityOf(key)).length)).toEqual([])
  })

  it('knows the members of all that are listed as a whole', () => {
    const keys = [
      ...ofBlocks('X00001.XI.VEPUCN,XHKG-I.MRI'),
      ...ofPlates([1702001, 1702002, 1702003]),
    ]
    expect(keys).toEqual(
      expect.arrayContaining(['989001.CNI', 'HSI.XHKG-I', '399305.XSHE', '932001.CSI']),
    )
    // Filtering for the offenders names them when the test fails. The negated comparison also
    // catches NaN, which "<= 0" would let through.
    expect(keys.filter((key) => !ofBlocks(key).length || !(read(key) > 0))).toEqual([])
    expect(ofBlocks('HSI.XHKG-I')).toContain('00700.XHKG-M')
  })

  it.each(['000040.XSHG', '000092.XSHG'])('moves %s with a member', (key) => {
    const member = keyOf(sectors.membersOf(securityOf(key))[0]!)
    const before = read(key)
    setPrice(member, read(member) * 1.05)
    expect(read(key)).toBeGreaterThan(before)
  })
})

describe('Hong Kong and the United States', () => {
  it.each(
    'XHKG-M.TR.REIT XHKG-M.TR.ETF XHKG-M.RW.DW XHKG-M.RW.CBBC XNAS.EUF XNYS.ADS XNYS.R X12331.XI.VEPUUS'.split(
      ' ',
    ),
  )('quotes %s', (code) => {
    const prices = ofBlocks(code).map((key) => read(key))
    expect(prices.length).toBeGreaterThan(1)
    expect(prices.filter((price) => !(price > 0.01 && price < 1000))).toEqual([])
  })

  it('keeps funds and contracts out of the lists of shares', () => {
    const keys = [...ofPlates([1401007, 1401009, 1405022]), ...ofBlocks('X10287.XI.VEPUUS')]
    // Comparing sets asks for both types to occur and for no third one.
    expect(new Set(keys.map((key) => securityOf(key).type))).toEqual(new Set(['ES', 'ADS']))
    expect(ofBlocks('X10942.XI.VEPUUS')).toContain('PDD.XNAS')
    expect(ofBlocks('X10942.XI.VEPUUS')).not.toContain('TM.XNYS')
  })

  it('moves calls and bulls with their underlying, puts and bears against it', () => {
    const contracts = universe.ofMarket('XHKG-M.RW').filter(({ name }) => name.startsWith('腾讯'))
    const before = contracts.map((contract) => read(keyOf(contract)))
    setPrice('00700.XHKG-M', read('00700.XHKG-M') * 1.05)
    // A contract that stands still gives 0 and fails, as only 1 and -1 are expected.
    const moves = contracts.map((one, index) => Math.sign(read(keyOf(one)) - before[index]!))
    expect(moves).toEqual(contracts.map(({ type }) => (type.endsWith('CALL') ? 1 : -1)))
  })

  it('counts every American share in the distribution', () => {
    const { data } = changeDiagram(source, { en_finance_mic: 'XNAS,XASE,XNYS' }) as {
      data: { market_chg_diagram_grp: { member_count: number }[] }
    }
    // Only totals are compared, so prices moved by earlier tests do not matter: a share may change
    // its level but must still be counted.
    const counted = data.market_chg_diagram_grp.reduce((sum, one) => sum + one.member_count, 0)
    expect(counted).toBe(ofBlocks('X10287.XI.VEPUUS').length)
  })
  it('tells before the opening that nothing has moved', () => {
    // Needs a market of its own, as the clock differs. The expected answer is one empty level, not
    // an empty list.
    const early = stoppedMarket({ date: 20261225, clock: '09:05' })
    const answer = changeDiagram(early.source, { en_finance_mic: 'XSHG,XSHE' })
    const none = [{ chg_level: 0, member_count: 0 }]
    expect(answer).toEqual({ data: { market_chg_diagram_grp: none } })
  })
})
