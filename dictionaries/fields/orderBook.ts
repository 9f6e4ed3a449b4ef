const levels = '一二三四五六七八九十'

/** 2 → 二, 11 → 十一. */
const numeral = (level: number) => (level > 10 ? `十${levels[level - 11]}` : levels[level - 1])

const captions = {
  buy_price: ['买', '价'],
  sell_price: ['卖', '价'],
  buy_size: ['买', '量'],
  sell_size: ['卖', '量'],
} as const

/** The fields of an order book's deeper levels with their captions: `buy_price_2` "买二价". */
export const depthFields = (
  id: keyof typeof captions,
  first: number,
  last: number,
): Record<string, string> => {
  const [side, quantity] = captions[id]
  const fields: Record<string, string> = {}
  for (let level = first; level <= last; level++) {
    fields[`${id}_${level}`] = `${side}${numeral(level)}${quantity}`
  }
  return fields
}
