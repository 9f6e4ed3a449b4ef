/*
 * Loads the funds related to an index, a sector or a share, and describes the columns of the table
 * that lists them. The kind of the security decides which query is sent and which extra columns
 * appear; the fund type decides the price columns and whether rows follow live quotes. Cells
 * prefer a pushed quote to the loaded row, so the table is filled before any quote arrives.
 */
import { getGilCodeMap } from '@/app_shell/jumps/f9'
import { zuf } from '@/app_shell/zuf'
import { recordsIn } from '@/contract/kinds'
import type { StockCodeKey } from '@/contract/security'
import { quoteRelateFundFields } from '@/dictionaries/fields/relatedFunds'
import { colorOfSign } from '@/dictionaries/format/fields'
import { splitKey } from '@/dictionaries/identity/securities'
import { IsPlateIndex } from '@/dictionaries/market/keyTests'
import { IsDaPanIndex } from '@/dictionaries/market/recordTests'
import { soundRecords } from '@/dictionaries/market/soundRecords'
import { words } from '@/dictionaries/words'
import { queryRows } from '@/market_data/requests/dataBrowser'
import type { CellRule, CellSource, LiveColumn } from '../../live_table/columns'
import { groupValue } from '../../shared/businessGroups'
import type { ListedSecurity } from '../../shared/listedSecurity'

/** What a fund can be related to: its query, and the columns that only it has. */
const kinds = {
  broadIndex: { query: 'Fund.F9.IndexLinkedFund', more: '' },
  sector: { query: 'MBQ.Quotations.ThemeTagLinkFundReport', more: 'ratioinnv styleperfcc' },
  share: { query: 'Fund.F9.RelatedProducts.StockRelatedFund', more: 'ratioinnv' },
}

/**
 * The broad index is tested first and so wins over the sector; whatever passes neither test counts
 * as a share. The shared objects are returned themselves, which lets the loader compare them by
 * identity.
 */
const kindOf = (security: StockCodeKey) =>
  IsDaPanIndex(security) ? kinds.broadIndex : IsPlateIndex(security) ? kinds.sector : kinds.share

/** Where a fund is bought. Only those on an exchange have live prices. */
export const fundTypes = [
  {
    name: '场内',
    isLive: true,
    rate: 'px_change_rate',
    prices: 'px_change_rate last_px business_balance premium_rate',
  },
  { name: '场外', isLive: false, rate: 'nvdailygrowthrate', prices: 'unitnv nvdailygrowthrate' },
]
export type FundType = (typeof fundTypes)[number]

export async function loadRelatedFunds(security: StockCodeKey): Promise<ListedSecurity[]> {
  const kind = kindOf(security)
  // A sector is asked for by its own code; the others need a gilCode, which takes a lookup first.
  const asked =
    kind === kinds.sector
      ? { PlateCode: security.prod_code }
      : { gilCode: (await getGilCodeMap(security)).gilCode }
  // Without an identifier there is nothing to ask for, so the list is empty and no query is sent.
  if (!asked.PlateCode && !asked.gilCode) return []
  const rows = await queryRows<Record<string, string>>(kind.query, asked)
  // Rows without hssecucode are dropped because the market of the fund is cut out of that key.
  return recordsIn(soundRecords(rows))
    .filter((row) => row.hssecucode)
    .map((row) => ({
      ...row,
      prod_code: row.secucode!,
      display_prod_code: row.secucode,
      prod_name: row.secuabbr,
      finance_mic: splitKey(row.hssecucode!).finance_mic,
      hq_type_code: '',
    }))
}

type Source = CellSource<ListedSecurity>

/** What quotes call some fields of a row. */
const pushedAs: Partial<Record<string, string>> = {
  secuabbr: 'prod_name',
  rrinsinglemonth: 'px_change_rate_20days',
}

/**
 * Looks in the quote first, under its own name for the field, then in the row: secuabbr is read as
 * prod_name from a quote and as secuabbr from the row. A null in the row becomes undefined.
 */
const valueOf =
  (field: string) =>
  ({ row, quote }: Source) =>
    groupValue(quote, undefined, pushedAs[field] ?? field) ?? ((row[field] ?? undefined) as number)

/**
 * Four decimals stand in when there is no quote yet or its market gives no precision.
 */
function priceText(price: unknown, { quote }: Source) {
  const market = quote && zuf.api.fin.cache.getMarketSummary(quote.hq_type_code ?? '')
  return Number(price).toFixed(market?.px_precision ?? 4)
}

export function relatedFundColumns(security: StockCodeKey, type: FundType) {
  // Price and rate share the sign of the type's daily rate, so a price of 1.2 with a rate of -0.5
  // is coloured as a fall.
  const color = (source: Source) => colorOfSign(valueOf(type.rate)(source))
  const rules: Partial<Record<string, CellRule<ListedSecurity>>> = {
    px_change_rate: { color },
    nvdailygrowthrate: { color },
    last_px: { color, format: priceText, hidesZero: true },
    unitnv: { color, format: priceText },
    business_balance: { color: 'number', format: 'amount' },
    premium_rate: { base: 0 },
    rrinsinglemonth: { base: 0 },
    netassetsvalue: { scale: 1e-8, hidesZero: true },
  }
  const ids = words(`
    index secucode secuabbr ${type.prices} rrinsinglemonth netassetsvalue abnormalreturn
    ${kindOf(security).more}
  `)
  return ids.map((id): LiveColumn<ListedSecurity> => {
    // An id that is missing from quoteRelateFundFields would throw here, so a new column needs an
    // entry there too.
    const { name = '', commonStyle } = quoteRelateFundFields.find((field) => field.id === id)!
    const isFrozen = commonStyle.position === 'sticky'
    // A width of "100px" reads as 100, and as 160 for secuabbr. Funds off an exchange return no
    // code to follow. The rule is spread last and so overrides the defaults above it.
    return {
      id,
      name,
      isFrozen,
      width: parseInt(commonStyle.width ?? commonStyle.minWidth!) + (id === 'secuabbr' ? 60 : 0),
      align: isFrozen ? commonStyle.textAlign : 'right',
      code: type.isLive ? undefined : () => undefined,
      value: valueOf(id),
      decimals: 2,
      ...rules[id],
    }
  })
}
