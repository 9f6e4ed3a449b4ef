import type { StockCodeKey } from '@/contract/security'
import {
  contractOption,
  type LmeOption,
  type LmeQuoteChoice,
  modes,
  type SelectorKey,
  selectors,
  varieties,
} from './selectors'

/** A product's code is its variety, contract and way of trading: "CAD.3M.S". */
type Product = StockCodeKey

export type LmeOptions = Record<SelectorKey, LmeOption[]>

const contractOf = ({ prod_code }: Product) => prod_code.split('.')[1] ?? ''

const has: Record<SelectorKey, (product: Product, code: string) => boolean> = {
  variety: ({ hq_type_code }, code) => hq_type_code.includes(code),
  contract: (product, code) => contractOf(product) === code,
  business_mode: ({ prod_code }, code) => prod_code.endsWith(code),
}

export const modeOf = (product: Product) =>
  modes.find(({ value }) => has.business_mode(product, value))

/** What is traded, and the official and unofficial prices. Spreads, gold and silver are not shown. */
export function splitProducts(all: readonly Product[]) {
  const outright = all.filter((product) => contractOf(product) !== 'C-3M')
  const ending = (code: string) => outright.filter((product) => has.business_mode(product, code))
  return {
    productList: outright.filter(
      ({ prod_code, hq_type_code }) =>
        !/\.(OF|UN)$/.test(prod_code) && !/FC\.A[GU]/.test(hq_type_code),
    ),
    ofProductList: ending('.OF'),
    unProductList: ending('.UN'),
  }
}

/** The products that have one of the codes, code by code. */
const groupedBy = (key: SelectorKey, codes: readonly string[], products: readonly Product[]) =>
  codes.flatMap((code) => products.filter((product) => has[key](product, code)))

const codesOf = (options: readonly LmeOption[]) => options.map(({ value }) => value)

/** The chosen ones in the order of the options; without a valid choice all of them. */
function inForce(options: readonly LmeOption[], chosen: readonly string[]) {
  const valid = codesOf(options).filter((code) => chosen.includes(code))
  return valid.length ? valid : codesOf(options)
}

const byDigits = new Intl.Collator('en', { numeric: true }).compare

/** The varieties decide which contracts and ways of trading there are to choose from. */
export function optionsFor(products: readonly Product[], variety: readonly string[]): LmeOptions {
  const own = groupedBy('variety', inForce(varieties, variety), products)
  return {
    variety: varieties,
    contract: [...new Set(own.map(contractOf))].sort(byDigits).map(contractOption),
    business_mode: modes.filter((mode) => own.some((product) => modeOf(product) === mode)),
  }
}

/** As long as the user has chosen nothing: three months and the nearest month. */
export function usualChoice(products: readonly Product[]): LmeQuoteChoice {
  const months = codesOf(optionsFor(products, []).contract).filter((code) => /^\d+$/.test(code))
  return { variety: [], contract: ['3M', ...months.slice(0, 1)], business_mode: [] }
}

/** The view opens with the first one, whatever was chosen before. */
export const firstMode = (products: readonly Product[], variety: readonly string[]) =>
  codesOf(optionsFor(products, variety).business_mode).slice(0, 1)

export const choiceInForce = (options: LmeOptions, choice: LmeQuoteChoice): LmeQuoteChoice => ({
  variety: inForce(options.variety, choice.variety),
  contract: inForce(options.contract, choice.contract),
  business_mode: inForce(options.business_mode, choice.business_mode),
})

/** The products of some codes by variety, then contract, then way of trading. A selector that is left out keeps all. */
export const getSelection = (products: readonly Product[], codes: Partial<LmeQuoteChoice>) =>
  selectors.reduceRight(
    (kept, { key }) => (codes[key] ? groupedBy(key, codes[key], kept) : kept),
    products,
  )
