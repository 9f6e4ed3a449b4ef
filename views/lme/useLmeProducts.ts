/*
 * Loads the products of one market and narrows them by the user's choice. The data runs through a
 * chain of computed values, from lists to choice, options, inForce and selection, so a reload or a
 * call of choose renews all that depends on it. boxes offers the same state to the selectors, and
 * choose is the way back into what is stored.
 */
import { computed, watch } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'
import { useLoad } from '@/components/common/load/useLoad'
import { ALL } from '@/components/quotes/board/list/ranking'
import { toListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { useNewDayInSight } from '@/components/quotes/shared/useNewMarketDay'
import { membersOfMarket } from '@/market_data/requests/members'
import {
  choiceInForce,
  firstMode,
  getSelection,
  optionsFor,
  splitProducts,
  usualChoice,
} from './products'
import { type LmeQuoteChoice, type SelectorKey, selectors } from './selectors'

/**
 * hq_type_code has to be among the fields, as products are told apart by variety through it.
 */
export const request = {
  start_pos: 0,
  data_count: ALL,
  fields: 'hq_type_code,prod_name,special_marker',
}

const MARKET = 'XLME'

async function loadMarket(market: string) {
  const records = await membersOfMarket(market, { ...request, sort_field_name: 'prod_code' })
  return splitProducts(records.map(toListedSecurity))
}

/** The products of the exchange, and those of them that the three selectors let through. */
export function useLmeProducts() {
  const { data, state, reload } = useLoad(() => MARKET, loadMarket, { renews: true })
  useNewDayInSight(MARKET, '伦敦交易所', reload)
  // Until the first answer the lists are empty rather than undefined, so nothing further down
  // needs a check.
  const lists = computed(() => data.value ?? splitProducts([]))

  /** Only what the user has chosen: the usual months follow the market. */
  const stored = useStored<Partial<LmeQuoteChoice>>(
    'lmeQuoteVarietyCheckboxValue',
    {},
    { accepts: (kept) => Object.values(kept).every(Array.isArray) },
  )
  // A stored key replaces the usual one as a whole. An empty list does so too, and choiceInForce
  // then takes it for all options.
  const choice = computed(() => ({ ...usualChoice(lists.value.productList), ...stored.value }))
  // The other keys stay as they are, so choosing a variety does not stop the usual contracts from
  // following the market.
  const choose = (key: SelectorKey, codes: string[]) =>
    (stored.value = { ...stored.value, [key]: codes })
  // Only the first list resets the way of trading; later reloads leave the user's choice alone.
  watch(
    data,
    () => choose('business_mode', firstMode(lists.value.productList, choice.value.variety)),
    { once: true },
  )

  // Depends on the variety alone, so picking a contract does not take options away from the other
  // boxes.
  const options = computed(() => optionsFor(lists.value.productList, choice.value.variety))
  // A code the variety lacks is left out here but stays stored, and counts again with a variety
  // that has it.
  const inForce = computed(() => choiceInForce(options.value, choice.value))
  const selection = computed(() => getSelection(lists.value.productList, inForce.value))

  return {
    lists,
    inForce,
    selection,
    reload,
    state,
    boxes: computed(() =>
      selectors.map((selector) => ({
        ...selector,
        options: options.value[selector.key],
        // A box forgets its choice with every new list, and takes it again only from a new one.
        chosen: [...choice.value[selector.key]],
      })),
    ),
    choose,
  }
}
