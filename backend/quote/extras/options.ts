/*
 * Answers which securities a market's options are written on, and which options exist on a given
 * underlying. Both start from the universe and link options to underlyings by the key in
 * `underlying`; the chain then groups options twice, first into series and then into strikes.
 */
import { groupBy } from '@/dictionaries/groupBy'
import { list } from '../../http/call'
import { typeCodeOf, type Security } from '../../market/security'
import { isAdjusted } from '../../market/universe/families/options/options'
import type { Answer } from '../routes'

/** The underlyings that a market's options are written on. */
export const underlyings: Answer = (source, params) => {
  const { universe } = source.market
  const markets = list(params, 'en_finance_mic').map((market) => {
    // Securities without an underlying drop out through the empty array, and the set keeps each
    // key once.
    const keys = new Set(universe.ofMarket(market).flatMap(({ underlying }) => underlying ?? []))
    return {
      finance_mic: market,
      prod_grp: [...keys].flatMap((key) => {
        const security = universe.find(key)
        // An underlying that the universe does not know is left out rather than listed without a
        // name.
        if (!security) return []
        return [
          {
            underlying: security.code,
            underlying_hq_type_code: security.market,
            underlying_name: security.name,
            prod_name: security.name,
          },
        ]
      }),
    }
  })
  return { data: { finance_mic_grp: markets } }
}

/** All options on an underlying: by their last day, then by strike, call and put side by side. */
export const optionChain: Answer = (source, params) => {
  const { universe } = source.market
  const chains = list(params, 'en_prod_code').map((key) => {
    // Puts have `call` false, so only undefined marks what is no option. Filtering makes a new
    // array, which leaves the universe's own order untouched by the sort.
    const options = universe.all
      .filter(({ call, underlying }) => call !== undefined && underlying === key)
      .sort((a, b) => a.expiry! - b.expiry!)
    const byGroup = groupBy(options, (one) => [one.expiry, one.type, isAdjusted(one)].join())
    // Members share expiry, type and adjustment, so the first one speaks for its whole group.
    const groups = [...byGroup.values()].map((members) => ({
      exercise_date: members[0]!.expiry,
      optionIsExrights: Number(isAdjusted(members[0]!)),
      option_hq_type_code: typeCodeOf(members[0]!),
      option_detail_grp: [...groupBy(members, ({ strike }) => strike)].map(
        ([exercise_price, pair]) => ({
          exercise_price,
          call_option_prod_code: codeOf(pair, true),
          put_option_prod_code: codeOf(pair, false),
        }),
      ),
    }))
    return { prod_code: key, option_grp: groups }
  })
  return { data: { options_quote: chains } }
}

/**
 * Gives an empty code where a strike has only a call or only a put, so the row stays.
 */
const codeOf = (pair: Security[], call: boolean) =>
  pair.find((one) => one.call === call)?.code ?? ''
