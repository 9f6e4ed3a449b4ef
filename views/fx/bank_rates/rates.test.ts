/*
 * Checks which bank rates are marked highest or lowest, and how wide the currency columns become.
 */
import { expect, it } from 'vitest'
import { bodyOf, columnWidth } from './rates'

// Equal prices get no mark, even when written differently, and neither does a single quoted one.
// Zero, null and empty text count as not quoted.
it.each([
  [[7.1, 7.3, 7.2, 7.3], '7.1:lowest 7.3:highest 7.2 7.3:highest'],
  [['10.50', '9.00'], '10.50:highest 9.00:lowest'],
  [[0, 7.2, null, 7.3, ''], '- - 7.2:lowest - - 7.3:highest - -'],
  [[7.2, '7.20'], '7.2 7.20'],
  [[7.2, 0], '7.2 - -'],
  [[undefined], '- -'],
])('writes the prices %j as %s', (prices, written) => {
  // The euro stands before the dollar here but after it in the header, so the cells must follow
  // the header.
  const rows = prices.map((price, index) => ({ 银行: `bank ${index}`, 欧元: 99, 美元: price }))
  const cells = bodyOf(['银行', '美元', '欧元'], rows).map((row) => row[1]!)
  const texts = cells.map((cell) => [cell.content, cell.class].filter(Boolean).join(':'))
  expect(texts.join(' ')).toBe(written)
})

// 1000 / 20 = 50 is raised to 110, 1000 / 8 = 125 fits, and 1000 / 3 = 333 is cut to 180.
it.each([
  [20, 110],
  [8, 125],
  [3, 180],
])('gives each of %i currencies %i of 1000 px', (count, width) =>
  expect(columnWidth(1000, count)).toBe(width),
)
