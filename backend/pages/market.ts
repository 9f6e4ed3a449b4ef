/*
 * Writes the web home page and the texts of single news items and notices as HTML strings.
 * `homePage` puts `homeQuotes`, the chosen tiles above a table of leaders, into a section and
 * lists headlines below it. Its script later fetches that same fragment and replaces the content
 * of the first section, repeating the page's query string so that the request names the same user.
 * `newsPage` and `noticePage` give fragments, which need a frame from their caller.
 */
import { NO_VALUE } from '@/contract/security'
import { text, type Params } from '../http/call'
import { unitOf } from '../market/history/closes'
import { isOpenFund, type Security } from '../market/security'
import { round } from '../market/round'
import { fieldReader } from '../quote/fields'
import { sortSecurities } from '../quote/sort'
import { ownKey, readingOf, type QuoteSource } from '../quote/source'
import { listNews, titleOf } from '../reports/news'
import type { Notice } from '../reports/notices'
import { escape, page } from './frame'

/**
 * Both parameters are joined before the match, so either of them can make the page dark, in
 * capitals or not.
 */
export const isDark = (params: Params) =>
  /dark|blue|black/i.test(text(params, 'theme') + text(params, 'themeType'))

const sideOf = (change: number) => (change > 0 ? 'up' : change < 0 ? 'down' : '')

/** Less than half a hundredth is no change, and has no sign. */
export const rateText = (rate: number) => `${round(rate, 2).toFixed(2)}%`

export function tile(source: QuoteSource, security: Security): string {
  // An open-end fund is read under its `gilCode`, anything else under its own key.
  const asked = isOpenFund(security) ? { key: security.gilCode, security } : ownKey(security)
  const reading = readingOf(source, asked)
  const { last } = reading.quote
  const rate = fieldReader('px_change_rate')(reading)
  // Nothing has been traded yet.
  const change = rate === NO_VALUE ? 0 : Number(rate)
  // The rate is rounded before its sign is taken: 0.004 becomes 0 and gets no plus, and -0.004
  // prints as 0.00%, where toFixed alone would give -0.00.
  const shown = round(change, 2)
  const price = (last / unitOf(security)).toFixed(security.kind.decimals)
  return `<div class="tile">${escape(security.name)}<b class="${sideOf(change)}">${price}</b>
    <span class="${sideOf(shown)}">${shown > 0 ? '+' : ''}${rateText(shown)}</span></div>`
}

function leaders(source: QuoteSource): string {
  // The answer holds `fields` beside its rows, so that entry is taken out before the rest are read
  // as securities.
  const { fields: _fields, ...shares } = sortSecurities(source, {
    en_hq_type_code: 'XSHG.ESA,XSHE.ESA,XSHG.KSH,NEEQ.LXJJ',
    sort_field_name: 'px_change_rate',
    sort_type: 1,
    data_count: 10,
    fields: 'prod_name,last_px,px_change_rate',
  })
  const rows = Object.entries(shares).map(([key, [name, price, rate]]) => {
    // Before the opening nobody leads.
    if (rate === NO_VALUE) return ''
    const code = source.market.universe.find(key)!.gilCode
    return `<tr><td>${escape(String(name))} <small>${code}</small></td><td>${Number(price).toFixed(2)}</td><td class="up">+${Number(rate).toFixed(2)}%</td></tr>`
  })
  return rows.join('')
}

/** Chosen indices and the leaders of the day. */
export function homeQuotes(source: QuoteSource, chosen: string[]): string {
  // A key that the universe does not know gives no tile, because flatMap drops the empty array.
  const tiles = chosen
    .flatMap((key) => source.market.universe.find(key) ?? [])
    .map((one) => tile(source, one))
  return `<div class="tiles">${tiles.join('')}</div>
     <h2>涨幅榜</h2><table>${leaders(source)}</table>`
}

/** Renews the quotes every few seconds. What fails is asked for again. */
const liveQuotes = `<script>
  setInterval(async () => {
    if (document.hidden) return
    const answer = await fetch('/web/home/quotes' + location.search).catch(() => undefined)
    if (answer?.ok) document.querySelector('section').innerHTML = await answer.text()
  }, 3000)
</script>`

/** The web home page: quotes and headlines. */
export function homePage(source: QuoteSource, params: Params, chosen: string[]): string {
  const news = listNews(source, 'news')({ pageSize: 8 }).data.dataList
  const items = news.map(
    ({ title, publishDate }) => `<li>${escape(title)} <small>${publishDate}</small></li>`,
  )
  return page(
    '首页',
    `<h1>今日市场</h1><section>${homeQuotes(source, chosen)}</section>
     <h2>要闻</h2><ul>${items.join('')}</ul>${liveQuotes}`,
    isDark(params),
  )
}

export const newsPage = (source: QuoteSource, id: string) =>
  `<h1>${escape(titleOf(source, id))}</h1><p>本条资讯由本地模拟市场生成，仅供演示。</p>`

/**
 * The time is printed in UTC and cut to the minute: 2026-10-14T09:30:00.000Z becomes 2026-10-14
 * 09:30.
 */
export const noticePage = ({ title, description, infoSource, time }: Notice) =>
  `<h1>${escape(title)}</h1>
   <p><small>${infoSource} ${new Date(time).toISOString().slice(0, 16).replace('T', ' ')}</small></p>
   <p>${escape(description)}</p>`
