import { words } from '@/dictionaries/words'
import { fraction, pick } from '../../../random'
import type { Pricing } from '../../family'

const dealers = words(`
  华岳银行 东浦银行 瑞江银行 恒川银行 嘉禾农商行 云汇证券 长汀证券 中澜证券 海樾证券 鼎湖证券
`)

/** In 万元. */
const amounts = [1000, 1000, 2000, 3000, 3000, 5000, 10_000]

/** Who stands behind the order that was placed on one side of a market at a minute. */
export const dealerOf = (seed: number, side: number, minute: number) =>
  pick(dealers, fraction(seed, side, minute, 231))

/** The amounts and the dealers of best quotes. Each side is named by the groups that show it. */
export function quotingOf(seed: number, ...sides: number[][]) {
  const quoting = { sizes: {}, groupFields: {} } as Required<Pick<Pricing, 'sizes' | 'groupFields'>>
  sides.forEach((types, side) => {
    for (const type of types) {
      quoting.sizes[type] = (minute) => pick(amounts, fraction(seed, side, minute, 232))
      quoting.groupFields[type] = ({ minute }) => ({
        'contributor name': dealerOf(seed, side, minute),
      })
    }
  })
  return quoting
}
