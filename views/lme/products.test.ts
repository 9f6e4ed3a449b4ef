/*
 * Checks how product codes are split, narrowed and ordered, on one list of codes that is split
 * once and only read afterwards. inForce sends a choice through optionsFor and choiceInForce
 * before getSelection sees it, the same path that useLmeProducts takes.
 */
import { expect, it } from 'vitest'
import type { StockCodeKey } from '@/contract/security'
import { words } from '@/dictionaries/words'
import {
  choiceInForce,
  firstMode,
  getSelection,
  optionsFor,
  splitProducts,
  usualChoice,
} from './products'

/**
 * The codes are out of order, so the order expected below must come from the options. The type is
 * made from the first two letters: CAD.3M.S gets FC.CA.S, and AUD.C.S gets FC.AU.S, which
 * splitProducts drops as gold.
 */
const all = words(`
  AHD.C.S AHD.3M.S AHD.3M.IQ CAD.2107.IQ CAD.15M.S CAD.3M.R1 CAD.3M.S CAD.3M.IQ CAD.C-3M.S SCD.2106.I
  AUD.C.S AGD.C.S CAD.C.OF CAD.3M.OF AUD.C.OF CAD.C-3M.OF CAD.3M.UN
`).map((prod_code) => ({
  prod_code,
  finance_mic: 'XLME',
  hq_type_code: `FC.${prod_code.slice(0, 2)}.S`,
}))
const { productList, ofProductList, unProductList } = splitProducts(all)
const codes = (products: readonly StockCodeKey[]) => products.map((one) => one.prod_code).join(' ')

function inForce(variety: string, contract: string, mode: string) {
  const [chosen, ...rest] = [variety, contract, mode].map((text) => text.split(' '))
  const choice = { variety: chosen!, contract: rest[0]!, business_mode: rest[1]! }
  // A choice is checked against what its variety has. FC.SC has neither 3M nor .IQ, so both fall
  // back to everything it does have, 2106 and .I, which leaves SCD.2106.I.
  return choiceInForce(optionsFor(productList, choice.variety), choice)
}

it.each([
  [
    '',
    '',
    '',
    'CAD.3M.IQ CAD.3M.S CAD.3M.R1 CAD.15M.S CAD.2107.IQ AHD.3M.IQ AHD.3M.S AHD.C.S SCD.2106.I',
  ],
  ['FC.AH FC.CA', 'C 3M', '.S .IQ', 'CAD.3M.IQ CAD.3M.S AHD.3M.IQ AHD.3M.S AHD.C.S'],
  // What the variety does not have counts as no choice.
  ['FC.SC', '3M', '.IQ', 'SCD.2106.I'],
  ['FC.CA', '15M', '.IQ', ''],
])(
  'lists for "%s", "%s" and "%s" by variety, contract and mode',
  (variety, contract, mode, listed) => {
    expect(codes(getSelection(productList, inForce(variety, contract, mode)))).toBe(listed)
  },
)

it('shows announced prices of the contracts in force, without gold and spreads', () => {
  const { variety, contract } = inForce('', '', '')
  // AUD.C.OF is still in ofProductList and drops out only here, since no variety matches FC.AU. 3M
  // stands before C because digits sort before letters.
  expect(codes(getSelection(ofProductList, { variety, contract }))).toBe('CAD.3M.OF CAD.C.OF')
  expect(codes(unProductList)).toBe('CAD.3M.UN')
})

it.each([
  [[], '3个月 15个月 2106 2107 现货', '综合 电子盘 电话 Ring1'],
  [['FC.AH'], '3个月 现货', '综合 电子盘'],
])('offers for %j what they have', (variety, ...offered) => {
  // Contracts sort by number, so 3M comes before 15M, while the modes keep the order of their own
  // list.
  const { contract, business_mode } = optionsFor(productList, variety)
  expect([contract, business_mode].map((list) => list.map(({ name }) => name).join(' '))).toEqual(
    offered,
  )
})

it('opens with three months and the nearest month, in the first way of trading', () => {
  // Only codes made of digits count as months: 15M is passed over, and 2106 comes before 2107.
  expect(usualChoice(productList).contract).toEqual(['3M', '2106'])
  expect(usualChoice([]).contract).toEqual(['3M'])
  expect(firstMode(productList, ['FC.SC'])).toEqual(['.I'])
  expect(firstMode([], [])).toEqual([])
})
