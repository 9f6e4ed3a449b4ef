/*
 * Turns live records of bonds and forwards into named, coloured texts for their panels. Interbank
 * records keep their prices in business groups, so a field is read from its group and dressed up
 * as a record the shared formatter understands; exchange bonds go to that formatter directly.
 * Deals and quotes arrive as separate records, and either may be missing.
 */
import { quoteField, quoteFieldText } from '@/app_shell/utils/quoteFormats'
import type { Figure } from '@/components/quotes/detail/FigureGrid.vue'
import { changeOf, type Written } from '@/components/quotes/detail/priceTexts'
import { groupOf, groupValue } from '@/components/quotes/shared/businessGroups'
import type { SnapshotRecord } from '@/contract/security'
import type { QuotePanelField } from '@/dictionaries/fields/panelSets'
import { handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import { handleDataPrecision } from '@/dictionaries/format/numbers'
import { isBeforeTrade } from '@/dictionaries/format/quoteField'
import { INTERBANK, Measure, quoteTypes, YIELD_HAND } from '../codes'

/** The live figures of bonds and their forwards, as their panels write them. */

type Quote = Partial<SnapshotRecord> | undefined

/** A field of one business group, coloured against that group's last price of the day before. */
function groupField(quote: Quote, group: number, id: string, precision: number): Written {
  // The market and status are set after the spread, so they win over whatever the group holds
  // under those names.
  const record = {
    ...groupOf(quote, group),
    finance_mic: INTERBANK,
    trade_status: quote?.trade_status,
  }
  // Without a last price of the day before the base is NaN, so there is no number to compare with.
  const base = groupValue(quote, group, 'business_final_px') ?? NaN
  return quoteField(id, record, { precision, sharesPerHand: YIELD_HAND, base })
}

function quotedAmount(quote: Quote, group: number, unit: number, precision: number) {
  const amount = groupValue(quote, group, 'volume_piece')
  // A missing amount is passed on as it is, since dividing it would give NaN. With a unit of 100,
  // 2,000,000 becomes 20,000.
  const record = { finance_mic: INTERBANK, volume_piece: amount && amount / unit }
  return quoteFieldText('volume_piece', record, { precision })
}

function yieldChange(deals: Quote): Written {
  const [last, base] = ['last_px', 'business_final_px'].map((field) =>
    groupValue(deals, Measure.Yield, field),
  )
  // Yields are in percent: a rise from 2.48 to 2.53 makes 5 basis points.
  const points = handleDataPrecision(100 * changeOf(last, base), 4)
  // The NaN test comes first and keeps isBeforeTrade, which is handed `deals!`, from being called
  // when there is no change to write.
  if (Number.isNaN(points) || isBeforeTrade(deals!)) return { text: NO_TEXT }
  return { text: `${points}BP`, color: handleColor('px_change', points) }
}

/** Yield, amount in yuan, and who quotes them. */
function bestQuote(quotes: Quote, group: number, precision: number): string {
  if (!quotes) return NO_TEXT
  // A missing contributor leaves an empty last part, and the trim takes away the space before it.
  return [
    groupField(quotes, group, 'last_px', precision).text,
    quotedAmount(quotes, group, 100, precision),
    groupValue<string>(quotes, group, 'contributor name') ?? '',
  ]
    .join(' ')
    .trim()
}

/** The day of an interbank bond, from its deals and its best quotes. */
export function bondFigures(
  fields: readonly QuotePanelField[],
  { deals, quotes }: { deals?: Quote; quotes?: Quote },
  precision: number,
): Figure[] {
  return fields.map(({ id, name, type, hasColor }): Figure => {
    const group = Number(type)
    // This change is that of the yield, whatever group the field names.
    if (id === 'px_change') return { name, ...yieldChange(deals) }
    if (id === 'best_last_px') {
      // The set names a side by the group of its net price.
      const side = quoteTypes[Measure.NetPrice].indexOf(group)
      // The index found among the net price groups picks the yield group of the same side, so both
      // lists must keep their sides in one order, and the field's group must be in the first.
      const text = bestQuote(quotes, quoteTypes[Measure.Yield][side]!, precision)
      return { name, text }
    }
    const { text, color } = groupField(deals, group, id, precision)
    return { name, text, color: hasColor ? color : undefined }
  })
}

const exchangeFields = [
  { id: 'last_px', name: '最新', hasColor: true },
  { id: 'px_change_rate', name: '涨幅', hasColor: true },
  { id: 'px_change', name: '涨跌', hasColor: true },
  { id: 'business_balance', name: '成交额', hasColor: true },
  { id: 'open_px', name: '开盘', hasColor: true },
  { id: 'preclose_px', name: '昨收' },
  { id: 'high_px', name: '最高', hasColor: true },
  { id: 'low_px', name: '最低', hasColor: true },
  { id: 'effective_duration', name: '久期' },
  { id: 'convexity', name: '凸性' },
]

/** The day of a bond on an exchange. */
export const exchangeFigures = (quote: Quote, precision: number): Figure[] =>
  exchangeFields.map(({ id, name, hasColor }) => {
    // A stopped bond shows dashes throughout, even for the previous close that its record may
    // still hold.
    if (!quote || quote.trade_status === 'STOPT') return { name, text: NO_TEXT }
    const { text, color } = quoteField(id, quote, { precision, base: quote.preclose_px })
    return { name, text, color: hasColor ? color : undefined }
  })

const FORWARD_DECIMALS = 4

/** A forward's best offer above its best bid, each against the last deal of the day before. */
export function forwardSides({ deals, quotes }: { deals?: Quote; quotes?: Quote }) {
  // Quotes without a timestamp count as no quotes, which leaves both sides without a price.
  const standing = quotes?.data_timestamp ? quotes : undefined
  const preclose_px = groupValue(deals, undefined, 'business_final_px')
  const side = (name: string, group: number) => {
    // Only the text of the formatted field is used. Its colour would rest on a base from the
    // quotes, while this one compares with the last deal of the day before, taken from `deals`.
    const written = (id: string, text: string): Written => ({
      text,
      color: preclose_px === undefined ? undefined : handleColor(id, text, { preclose_px }),
    })
    return {
      name,
      price: written('last_px', groupField(standing, group, 'last_px', FORWARD_DECIMALS).text),
      amount: written('business_amount', quotedAmount(standing, group, 10_000, FORWARD_DECIMALS)),
    }
  }
  return [side('最优卖价', 3), side('最优买价', 2)]
}
