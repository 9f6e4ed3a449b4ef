/**
 * Holds the three selectors of the LME quotes and their options as plain data. An option's value
 * is matched against a product's code or type, and its name is what the user reads. Varieties and
 * modes are fixed lists whose order also decides the order of the filtered products, while
 * contractOption makes the option of a contract from its code.
 */
export interface LmeOption {
  name: string
  value: string
}

/** The chosen codes of each selector. */
export interface LmeQuoteChoice {
  variety: string[]
  contract: string[]
  business_mode: string[]
}

export type SelectorKey = keyof LmeQuoteChoice

/**
 * The order sets the sorting: variety counts most and business_mode least.
 */
export const selectors: { key: SelectorKey; name: string; noSelectedName: string }[] = [
  { key: 'variety', name: '选择品种', noSelectedName: '请选择品种' },
  { key: 'contract', name: '选择合约', noSelectedName: '请选择合约' },
  { key: 'business_mode', name: '交易方式', noSelectedName: '请选择交易方式' },
]

/**
 * Keys that are not whole numbers keep the order they are written in, and the lists rely on that.
 */
const optionsOf = (names: Record<string, string>): LmeOption[] =>
  Object.entries(names).map(([value, name]) => ({ value, name }))

/** Varieties by a part of their products' type. */
export const varieties = optionsOf({
  'FC.CA': '铜',
  'FC.AH': '铝',
  'FC.PB': '铅',
  'FC.ZS': '锌',
  'FC.NI': '镍',
  'FC.SN': '锡',
  'FC.CO': '钴',
  'FC.AA': '铝合金',
  'FC.NA': '北美特种铝合金',
  'FC.SC': '废钢',
  'FC.HC': '离岸钢',
  'FC.SR': '钢筋',
  'FC.HU': '普氏钢',
})

/** Trading modes by the end of their products' code. */
export const modes = optionsOf({
  '.IQ': '综合',
  '.S': '电子盘',
  '.I': '电话',
  '.R1': 'Ring1',
  '.R2': 'Ring2',
  '.R3': 'Ring3',
  '.K1': 'Kerb1',
  '.K2': 'Kerb2',
})

export function contractOption(value: string): LmeOption {
  // 15M gives 15个月, C gives 现货, and a month such as 2106 is its own name.
  if (value.endsWith('M')) return { value, name: `${value.replaceAll('M', '')}个月` }
  return { value, name: value === 'C' ? '现货' : value }
}
