/*
 * Defines the columns of the news lists, which `newsKinds` ties to the services. `column` joins a
 * caption, a way to read the cell from an item, and a style; `fixed` and `atLeast` supply the
 * widths. The order in an array is the order on the screen. A field read here must be in the
 * service's record or be added by the kind's `itemsOf`.
 */
import type { CSSProperties } from 'vue'
import { chinese } from '@/app_shell/texts/chinese'
import { dateText, type NewsListItem } from '@/components/quotes/detail/news/kinds'

/** A headline, or an entry of one of the calendars with fields of its own. */
export type NewsItem = NewsListItem & Record<string, unknown>

export interface NewsColumn {
  name: string
  /**
   * May give undefined, since an item need not have the field.
   */
  text: (item: NewsItem) => unknown
  /**
   * Shared by caption and cells, so that both keep the same width and alignment.
   */
  commonStyle: CSSProperties
  /** The style of the cells, but not of the caption. */
  style?: CSSProperties
  /** The cells are never cut, and need no hover text. */
  isShort?: boolean
}

const captions = chinese.newsList

/**
 * A string source is a field name and becomes a lookup in the item. Items allow any field, so the
 * compiler does not notice a misspelt name; its cells would get undefined.
 */
const column = (
  name: string,
  source: string | NewsColumn['text'],
  commonStyle: CSSProperties,
  look?: Pick<NewsColumn, 'style' | 'isShort'>,
): NewsColumn => ({
  name,
  text: typeof source === 'string' ? (item) => item[source] : source,
  commonStyle,
  ...look,
})

type Side = CSSProperties['textAlign']
/**
 * `flex: none` stops the column from growing or shrinking, so it keeps its width in any pane.
 */
const fixed = (width: number, textAlign: Side = 'left'): CSSProperties => ({
  flex: 'none',
  width: `${width}px`,
  textAlign,
})
/**
 * Leaves `flex` open for the surrounding styles or the caller. `newsColumns` sets its own:
 * shrinking is weighted by factor times basis, 50 × 132 for the source against 1 × 320 for the
 * headline, so the source gives up about 95% of the lack until it reaches 72px.
 */
const atLeast = (width: number, textAlign: Side = 'left'): CSSProperties => ({
  width: `${width}px`,
  textAlign,
})

const isShort = true
const grey = { color: '#808C9A' }
const published = column(captions.time, (item) => dateText(item, 'news'), fixed(60))

/** In a narrow pane the source gives way to the headline. */
export const newsColumns = [
  published,
  column(captions.newsContent, 'title', { ...atLeast(120), flex: '1 1 320px' }),
  column(
    captions.info_source,
    'infoSource',
    { ...atLeast(72), flex: '0 50 132px', minWidth: '72px' },
    { style: grey },
  ),
]

/**
 * The second cell is the same fixed mark for every notice and reads nothing from the item.
 */
export const noticeColumns = [
  published,
  column(captions.title, () => '[公告]', fixed(80), { style: grey, isShort }),
  column(captions.newsContent, 'title', atLeast(120)),
]

/**
 * `type`, and `date` where the record has none, are filled in by the `itemsOf` of `stockCalendar`.
 */
export const stockCalendarColumns = [
  column(captions.time, 'date', fixed(92)),
  column(captions.stock_code, 'zqdm', fixed(80)),
  column(captions.stock_name, 'zqjc', fixed(80)),
  column(captions.tooltip_content, 'nr', atLeast(120)),
  column(captions.type, 'type', fixed(120)),
]

export const newStockColumns = [
  column(captions.stock_code, 'zqdm', atLeast(85)),
  column(captions.name, 'zqjc', atLeast(80)),
  column(captions.application_date, 'sgrq', atLeast(92)),
  column(captions.application_code, 'sgdm', atLeast(80)),
  column(captions.application_price, 'sgjg', atLeast(80, 'right')),
  column(captions.application_limit, 'sgsx', atLeast(80, 'right')),
  column(captions.publish_amount, 'fxsl', atLeast(80, 'right')),
]

/**
 * The slice keeps month and day: `2026-12-25` gives `12-25`. A missing date gives an empty text.
 */
export const bondCalendarColumns = [
  column(captions.time, ({ date }) => String(date ?? '').slice(5, 10), fixed(60), { isShort }),
  column(captions.stock_code, 'secuCode', fixed(100)),
  column(captions.stock_short_name, 'secuName', fixed(132)),
  column(captions.tooltip_content, 'content', atLeast(120)),
  column(captions.type, 'type', fixed(88), { isShort }),
]

/**
 * The three figures share one layout, and each field name is also the key of its caption, so a
 * further figure needs both under the same name.
 */
export const economicCalendarColumns = [
  column(captions.date, 'date', fixed(95), { isShort }),
  column(captions.time, 'time', fixed(60)),
  column(captions.country, 'country', fixed(75)),
  column(captions.indexName, 'indexName', atLeast(120)),
  ...(['predictValue', 'publishValue', 'preValue'] as const).map((field) =>
    column(captions[field], field, fixed(66, 'right'), { isShort }),
  ),
  column(captions.importance, 'importance', fixed(66, 'center'), {
    style: { color: '#EDBA01' },
    isShort,
  }),
]
