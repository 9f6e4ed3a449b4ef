import { unitOf } from '../market/closes'
import type { Security } from '../market/security'
import { yieldOf } from './numbers'

export type Convert = (price: number) => number

const plain: Convert = (price) => price

/** Quotes lie beside the last price by half a spread. */
function beside({ kind }: Security, unit: number, direction: 1 | -1): Convert {
  const half = (kind.spread * direction) / 2 / unit
  return (price) => Number((price + half).toFixed(kind.decimals + 1))
}

/**
 * The prices of a record by business type: which series a chart asks for, and where a quote has its
 * groups. Bonds trade by yield (1) and net price (2); their quotes, and currencies, have a buying (2)
 * and a selling side (3).
 */
export function businessPrices(security: Security, key: string): (Convert | null)[] {
  const unit = unitOf(security)
  const buy = beside(security, unit, -1)
  const sell = beside(security, unit, 1)
  if (security.market === 'MMCFES') return [null, plain, plain]
  if (security.market !== 'BONDCFES') return [null, plain, buy, sell]
  if (!key.includes('.Q.')) return [null, yieldOf, plain]
  return [null, null, buy, sell, null, null, yieldOf, yieldOf]
}
