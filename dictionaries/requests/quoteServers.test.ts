/*
 * Checks how a request finds its quote server and how a list of markets is divided among servers.
 * One small server list serves nearly all cases, and its overlaps are what decide them: the first
 * entry is the general server, and the two others share a market and a function. Expected hosts
 * are the `ip` texts of that list, which are plain names here.
 */
import { describe, expect, it } from 'vitest'
import type { QuoteServer } from '@/contract/servers'
import { createQuoteHostResolver, findServerByFunction, groupByQuoteServer } from './quoteServers'

/**
 * Function numbers become texts, because `findServerByFunction` compares them as texts.
 */
const server = (ip: string, mics: string[], functions: number[] = []): QuoteServer => ({
  ip,
  markets: mics.map((mic) => ({ mic })),
  funcIds: functions.map((value) => ({ value: String(value) })),
})

/**
 * The order matters. XLME and 10010 are on both special servers, so the earlier one, "fundflow",
 * must win; 9015 is only on the general server, where a search by function doesn't look.
 */
const servers = [
  server('general', ['XSHG'], [9015]),
  server('fundflow', ['XLME'], [10010]),
  server('hongkong', ['XHKG-M', 'XLME'], [10010, 9011]),
]

describe('createQuoteHostResolver', () => {
  const hostOf = createQuoteHostResolver(servers)

  // `finance_mic` is compared whole, so "XHKG-M,XLME" matches no server and falls to the general
  // one, whereas lists of codes are cut down to their first entry. An empty `finance_mic` is
  // passed over in favour of `prod_code`.
  it.each([
    [
      'the function before the market',
      '/quote/v2/fundflow_day',
      { en_prod_code: '700.XHKG-M' },
      'fundflow',
    ],
    [
      'the general server never by its functions',
      '/quote/v2/market_chg_diagram',
      { finance_mic: 'XHKG-M' },
      'hongkong',
    ],
    [
      'the first of several codes',
      '/quote/v1/real',
      { en_prod_code: 'CAD.3M.S.XLME,700.XHKG-M' },
      'fundflow',
    ],
    ['a list of codes', '/quote/v1/real', { prod_code: ['700.XHKG-M', '600000.XSHG'] }, 'hongkong'],
    ['a typed market', '/quote/v1/sort', { en_hq_type_code: 'XHKG-M.ES,XSHG.ESA.M' }, 'hongkong'],
    ['several markets as one text', '/quote/v1/sort', { finance_mic: 'XHKG-M,XLME' }, 'general'],
    [
      'an empty parameter as an absent one',
      '/quote/v1/real',
      { finance_mic: '', prod_code: '700.XHKG-M' },
      'hongkong',
    ],
    ['nothing to go by', '/quote/v1/real', {}, 'general'],
  ])('takes %s', (_, path, parameters, host) => {
    expect(hostOf(path, parameters)).toBe(host)
  })

  it('leaves the function out when told to', () => {
    // The same request goes to "fundflow" in the table above; with `false` only the market of its
    // code counts.
    expect(hostOf('/quote/v2/fundflow_day', { en_prod_code: '700.XHKG-M' }, false)).toBe('hongkong')
  })

  it('has no host without servers', () => {
    expect(createQuoteHostResolver([])('/quote/v1/real', {})).toBeUndefined()
  })
})

it('finds the first special server of a function', () => {
  expect(findServerByFunction(servers, 9011)?.ip).toBe('hongkong')
  expect(findServerByFunction(servers, 9015)).toBeUndefined()
})

it('splits markets over the servers, the general one always first', () => {
  const served = (markets: string[]) =>
    groupByQuoteServer(servers, markets).map((group) => [group.ip, group.marketListIndex])
  // Indices point into the caller's list, so a market named twice gives both of its places, 0 and
  // 2, to the same server.
  expect(served(['XHKG-M', 'XSHG', 'XHKG-M'])).toEqual([
    ['general', [1]],
    ['hongkong', [0, 2]],
  ])
  // The general server stays with an empty list, while "hongkong" is dropped: it also has XLME,
  // but comes later.
  expect(served(['XLME'])).toEqual([
    ['general', []],
    ['fundflow', [0]],
  ])
  expect(groupByQuoteServer([], ['XSHG'])).toEqual([])
})
