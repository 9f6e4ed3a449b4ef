/*
 * Checks the universe of securities and the sector tree against the dictionaries and against each
 * other. Most tests read one market made for a fixed date, and those that need another day or size
 * make their own. Several filter out the offenders and expect an empty list, so a failure names
 * them.
 */
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { describe, expect, it, vi } from 'vitest'
import { globalNobleMetal, internationalFuture } from '@/dictionaries/codes/commodities'
import { marketSelectData } from '@/dictionaries/codes/indexCharts'
import { bondIndex, globalBaseIndex, globalIndex, indexStock } from '@/dictionaries/codes/indices'
import { plateIdByName } from '@/dictionaries/codes/plates'
import { handleSpecialMarker } from '@/dictionaries/identity/specialMarker'
import { createSectors } from '../sectors'
import { keyOf, typeCodeOf, type Security } from '../security'
import { calendarOf, dayOfDate } from '../time/calendar'
import { createMarket } from '..'
import { plates } from './plateTree'

const market = createMarket({ date: 20261225 })
const { universe } = market

describe('universe', () => {
  it('holds every security that a board names', () => {
    const groups = [globalIndex, globalBaseIndex, bondIndex, globalNobleMetal, internationalFuture]
    const listed = [
      ...indexStock,
      ...groups.flat().flatMap(({ commonIndex = [] }) => commonIndex),
      ...Object.values(marketSelectData).flatMap(({ data }) => data),
    ]
    const missing = listed
      .map(({ prod_code, finance_mic }) => `${prod_code}.${finance_mic}`)
      .filter((key) => !universe.find(key))
    expect(missing).toEqual([])
  })

  it('has a plate for every name, and one security for every code', () => {
    const ids = new Set(plates.map(({ id }) => id))
    const named = Object.values(plateIdByName).filter((id) => typeof id === 'number')
    expect(named.filter((id) => !ids.has(id))).toEqual([])
    const keys = new Set(universe.all.map(({ code, market }) => `${code}.${market}`))
    // A set drops repeats, so equal sizes mean that no two securities share both code and market;
    // the next line asks the same of the ids.
    expect(keys.size).toBe(universe.all.length)
    expect(universe.byId.size).toBe(universe.all.length)
    // Catches names built from an entry that was not found: a bare code before 成份, as \w takes no
    // Chinese characters, or the word undefined.
    expect(plates.filter(({ name }) => /^[\w.]+成份|undefined/.test(name))).toEqual([])
    const shares = universe.all.filter(({ region }) => region >= 0)
    expect(shares.length).toBeGreaterThan(5000)
  })

  it.each([
    ['A shares', /^(XSHG|XSHE|NEEQ)\.(ESA|KSH|LXJJ)/],
    ['B shares', /\.ESB$/],
    ['Hong Kong shares', /^XHKG-[MG]\.ES$/],
    ['American shares', /^(XNAS|XNYS|XASE)/],
    ['funds of the exchanges', /^XSH[GE]\.(EM|EU|CB)/],
    ['open-end funds', /^QPLRVT/],
    ['convertibles', /\.D\.CCF/],
  ])('no two %s have one name', (_, type) => {
    const names = universe.all.filter((one) => type.test(typeCodeOf(one))).map(({ name }) => name)
    // Without this, a pattern that matches nothing would pass the next check.
    expect(names.length).toBeGreaterThan(50)
    expect(names.filter((name, index) => names.indexOf(name) !== index)).toEqual([])
  })

  it('has one number of decimals a type, but where each quote tells its own', () => {
    const decimals = new Map<string, number>()
    const others = universe.all.filter((one) => {
      const type = typeCodeOf(one)
      // The first security of a type sets the number, and the filter keeps later ones that differ:
      // of 4, 4 and 5 just the last is kept.
      if (!decimals.has(type)) decimals.set(type, one.kind.decimals)
      return decimals.get(type) !== one.kind.decimals
    })
    const markets = new Set(others.map(({ market }) => market))
    // Both markets take decimals from the rows of the rates: HKDCNY has 5 where USDCNY has 4.
    expect([...markets].sort()).toEqual(['FXCFES', 'RDNQ'])
  })

  it('lets the code of the most common index mean nothing else', () => {
    // 000300 also lies in a code range of the Shenzhen main board, which has to leave it out.
    expect(universe.all.filter(({ code }) => code === '000300').map(keyOf)).toEqual(['000300.XSHG'])
  })

  it('lists shares, funds and convertibles on days of trade', () => {
    const { days } = calendarOf('china')
    const open = new Set(days)
    const onExchanges = universe.all.filter(({ type }) => /^(ES|KSH|EM|CB|D\.CCF)/.test(type))
    // The days come from the Chinese calendar, so exchanges elsewhere are left out.
    const atHome = onExchanges.filter(({ market }) => /^XSH[GE]$/.test(market))
    expect(atHome.filter(({ listed }) => !open.has(listed)).map(keyOf)).toEqual([])
  })

  it('lists another company on each trading day, which has a longer chart from then on', () => {
    const inMonths = [20261228, 20270125, 20270301].map((date) => createMarket({ date }).universe)
    const newest = inMonths.map(({ listedSoFar }) =>
      listedSoFar.filter(({ name }) => /^[NC][^A-Z]{3}$/.test(name)).map(keyOf),
    )
    expect(newest.map(({ length }) => length)).toEqual([5, 5, 5])
    // Three dates with five new companies each give 15 different keys only if no company is still
    // new at the next date.
    expect(new Set(newest.flat()).size).toBe(15)
    // One company, looked up in the first and the last market, must keep its day of listing: a
    // later date must not move it.
    const [then, later] = [inMonths[0]!, inMonths[2]!].map((one) => one.find(newest[0]![0]!)!)
    expect(later!.listed).toBe(then!.listed)
  })

  it('lends nothing on a company in trouble, and marks those that earn nothing yet', () => {
    const shares = universe.listedSoFar.filter(({ region }) => region >= 0)
    const lettersOf = (share: Security) => handleSpecialMarker(share.marker, typeCodeOf(share))
    const troubled = shares.filter(({ name }) => name.startsWith('*ST'))
    expect(troubled.length).toBeGreaterThan(0)
    expect(troubled.flatMap(lettersOf)).toEqual([])
    expect(shares.flatMap(lettersOf)).toEqual(expect.arrayContaining(['R', 'T', 'G', 'G1']))
    const connected = shares.filter((share) => lettersOf(share).includes('T')).map(typeCodeOf)
    expect(connected.filter((type) => /^NEEQ|ESB$/.test(type))).toEqual([])
  })

  it('has three indices of greater and lesser companies, which share none', () => {
    const sectors = createSectors(market)
    const members = ['000300', '000905', '000852'].map((code) =>
      sectors.membersOf(universe.find(`${code}.XSHG`)!),
    )
    expect(members.map(({ length }) => length)).toEqual([300, 500, 1000])
    // 300 + 500 + 1000 = 1800, so a member held by two of the indices would make the set smaller.
    expect(new Set(members.flat()).size).toBe(1800)
  })

  it.each([
    ['600000.XSHG', '银行 金融业 上海 高股息'],
    ['601318.XSHG', '非银金融 金融业 广东'],
    ['600519.XSHG', '食品饮料 制造业 贵州 白酒'],
    ['300750.XSHE', '电力设备 制造业 福建 锂电池'],
    ['00700.XHKG-M', '资讯科技业'],
  ])('has %s in %s', (key, sectors) => {
    const names = plates
      .filter((plate) => plate.includes(universe.find(key)!))
      .map(({ name }) => name)
    expect(names).toEqual(expect.arrayContaining(sectors.split(' ')))
  })

  it.each([
    ["the commission's", 1102, ({ region }: Security) => region >= 0],
    [
      "Hong Kong's",
      1402,
      ({ market, type }: Security) => /^XHKG-[MG]$/.test(market) && type === 'ES',
    ],
  ])('has every share in one of %s industries', (_, group, isShare) => {
    const industries = plates.filter(({ parent }) => parent === group)
    const counts = universe.all
      .filter(isShare)
      .map((share) => industries.filter((plate) => plate.includes(share)).length)
    // A share in no industry would add a 0 and one in two industries a 2. An empty selection fails
    // as well, as the set would then lack the 1.
    expect(new Set(counts)).toEqual(new Set([1]))
  })

  it('keeps nothing that was made for a look at past days', async () => {
    setFlagsFromString('--expose-gc')
    // The flag reaches contexts made after it is set, so gc is fetched from a new one.
    const collect = runInNewContext('gc') as () => void
    const days = [20250801, 20251001].map(dayOfDate) as [number, number]
    // Bonds that are listed now are rightly kept by the universe, so they are left out of the
    // count.
    const listed = new Set(universe.listedSoFar)
    // This is a function of its own so that no variable of the test holds a bond or its group
    // strongly; it hands out weak references alone.
    const findPast = () =>
      universe
        .listedBetween('BONDCFES', ...days)
        .filter((bond) => !listed.has(bond))
        .flatMap((bond) => [new WeakRef(bond), new WeakRef(universe.groupOf(bond, 1)!)])
    const past = findPast()
    expect(past.length).toBeGreaterThan(100)
    // What a weak reference was made for in this turn stays until the next one.
    await vi.waitFor(() => {
      collect()
      expect(past.filter((one) => one.deref()).length).toBe(0)
    })
  })

  it('grows beyond any real market', () => {
    // With 20,000 shares the Shanghai main board is due 6200 but has 3600 codes in its ranges. The
    // rest get longer codes, which must still be unique.
    const { all } = createMarket({ securities: 20_000, date: 20261225 }).universe
    expect(all.filter(({ region }) => region >= 0).length).toBeGreaterThanOrEqual(20_000)
    expect(new Set(all.map(({ code, market }) => `${code}.${market}`)).size).toBe(all.length)
  })
})
