import type { StockCodeKey } from '@/contract/security'
import { formatProdCode } from '@/dictionaries/identity/display'
import { keyOf } from '@/dictionaries/identity/securities'

type Named = Omit<StockCodeKey, 'hq_type_code'>

export interface Entry {
  id: string
  security: StockCodeKey
}

export const MOST_ENTRIES = 50

export const toEntry = (security: StockCodeKey): Entry => ({
  id: keyOf(security),
  security: { ...security, display_prod_code: formatProdCode(security) },
})

export const lineOf = (code: string | undefined, { finance_mic, prod_name }: Named) =>
  `${code}.${finance_mic}[${prod_name}]`

/** The list with more securities at its end, as far as there is room. None is in it twice. */
export function withAdded(list: readonly Entry[], securities: readonly StockCodeKey[]): Entry[] {
  const isSame = (a: Entry, b: Entry) =>
    a.id === b.id ||
    (a.security.prod_code === b.security.prod_code && a.security.prod_name === b.security.prod_name)
  return [...list, ...securities.map(toEntry)]
    .filter((entry, index, all) => all.findIndex((other) => isSame(entry, other)) === index)
    .slice(0, MOST_ENTRIES)
}

/** Products that share neither the code nor the name of one that is chosen. */
export function stillToChoose<T extends Named>(products: readonly T[], list: readonly Entry[]) {
  const codes = new Set(list.map(({ security }) => security.prod_code))
  const names = new Set(list.map(({ security }) => security.prod_name))
  return products.filter(
    ({ prod_code, prod_name }) => !codes.has(prod_code) && !names.has(prod_name?.trim()),
  )
}
