/*
 * Builds the research page of one security in two parts. `researchFrame` is an empty page whose
 * script takes the code from the address, fetches the content and asks again every three seconds;
 * `researchContent` writes that content. It finds the security, then joins a price tile, a table
 * of facts, download offers, notices and the last days. A few codes that the market does not list
 * borrow the figures of a peer. Both parts rely on the class `prices`, whose elements the script
 * swaps by position.
 */
import { files } from '../files/catalog'
import { text, type Params } from '../http/call'
import { unitOf } from '../market/history/closes'
import { reportsAt } from '../market/history/reporting'
import { listingDay, listingIndex } from '../market/history/tradedDays'
import { isContract, isOpenFund, type Security } from '../market/security'
import { accountsOf, companyOf } from '../market/shares'
import { dateOfDay } from '../market/time/calendar'
import { industries } from '../market/universe/sectors'
import { percent } from '../quote/numbers'
import type { QuoteSource } from '../quote/source'
import { companyName, foundingOf } from '../reports/funds/houses'
import { dashed } from '../reports/indicators'
import { listNews } from '../reports/news'
import { fileOffer } from './fileOffers'
import { escape, page } from './frame'
import { fundDays } from './fundDays'
import { isDark, rateText, tile } from './market'

/** The research pages read what to show from the part of the address behind "#". Prices go on, and the rest stays. */
export const researchFrame = (params: Params) =>
  page(
    '深度资料',
    `<div id="content"></div>
     <script>
       const content = document.getElementById('content')
       let shown
       const show = async () => {
         const { hash } = location
         // Who selects figures to copy them keeps what is selected.
         if (hash === shown && (document.hidden || !getSelection().isCollapsed)) return
         if (hash !== shown) {
           shown = undefined
           content.innerHTML = '<p><small>正在加载…</small></p>'
           scrollTo(0, 0)
         }
         const [, code = ''] = hash.match(/thematic\\/[^/?]*\\/([^/?]*)/) ?? []
         const answer = await fetch('/web/research/content?' + new URLSearchParams({ code })).catch(() => undefined)
         const fresh = document.createElement('div')
         fresh.innerHTML = answer?.ok ? await answer.text() : ''
         if (!fresh.firstChild || hash !== location.hash) return
         const prices = fresh.querySelectorAll('.prices')
         if (hash === shown) content.querySelectorAll('.prices').forEach((old, index) => old.replaceWith(prices[index]))
         else content.replaceChildren(...fresh.childNodes)
         shown = hash
         document.title = document.querySelector('h1')?.textContent ?? '深度资料'
       }
       addEventListener('hashchange', show)
       setInterval(show, 3000)
       show()
     </script>`,
    isDark(params),
  )

/** The terminal's menus open with these, which the market does not list: each takes the figures of one of its type. */
const samples: Partial<Record<string, [name: string, typeCode: string]>> = {
  '430047.BJ': ['诺丝兰德', 'NEEQ.LXJJ'],
  '430003.NQ': ['北京时代', 'NEEQ.LXJJ'],
  '120303.SH': ['03三峡债', 'XSHG.D.CBF'],
  '119461.SZ': ['顺丰01优', 'XSHE.D.CPF'],
  '019633.SH': ['20国债07', 'XSHG.D.GBF'],
  '110079.SH': ['杭银转债', 'XSHG.D.CCF'],
  '000011.OF': ['华夏大盘精选混合', 'QPLRVT'],
}

/**
 * A listed security wins over a sample with the same code. A sample is a copy of its peer under
 * another name, so it keeps the peer's key and `gilCode`, and prices are read as the peer's.
 */
function findSubject({ market: { universe } }: QuoteSource, code: string): Security | undefined {
  const listed = universe.byGilCode.get(code)
  const sample = samples[code]
  if (listed || !sample) return listed
  const [name, typeCode] = sample
  // For 20国债07 the first peer whose name starts with "20" is taken. If there is none, the number
  // in the code picks one, so the same code gets the same peer as long as the list stays as it is.
  // An empty list gives no peer, and the code counts as unknown.
  const peers = universe.ofMarket(typeCode)
  // A peer of the same house, or year, if there is one.
  const peer =
    peers.find((each) => each.name.startsWith(name.slice(0, 2))) ??
    peers[parseInt(code) % peers.length]
  return peer && { ...peer, name }
}

/**
 * One line of a table. An undefined cell is printed empty, and a fact without a value is left out
 * by `factsOf`.
 */
type Row = (string | undefined)[]

const dayText = (day: number) => dashed(dateOfDay(day))
/**
 * One 亿 is a hundred million, so 250,000,000 is shown as 2.50亿.
 */
const inYi = (amount: number) => `${(amount / 1e8).toFixed(2)}亿`
/**
 * A negative industry marks what is not a company, such as an index, which then gets neither
 * accounts nor notices.
 */
const isCompany = ({ industry }: Security) => industry >= 0

function companyFacts({ market }: QuoteSource, company: Security): Row[] {
  const security = market.issued(company)
  // The date comes from the company's own market and serves both the name of the report and its
  // accounts, so the two belong together.
  const { date } = market.moment(company)
  const { year, quarter } = reportsAt(date)
  const { revenue, profit } = accountsOf(security, date)
  return [
    ['所属行业', industries[security.industry]],
    ['最新财报', `${year}Q${quarter}`],
    ['每股收益', (profit / security.shares).toFixed(2)],
    ['每股净资产', companyOf(security).bookPerShare.toFixed(2)],
    ['营业总收入', inYi(revenue)],
    ['净利润', inYi(profit)],
    ['总股本', `${inYi(security.shares)}股`],
  ]
}

/**
 * The rows are written for every kind of security at once, and a fact that does not apply has an
 * undefined value. The order here is the order on the page.
 */
function factsOf(source: QuoteSource, security: Security): Row[] {
  const { fund, expiry } = security
  const bond = security.bond?.()
  const facts = [
    ...(isCompany(security) ? companyFacts(source, security) : []),
    ['票面利率', bond && `${bond.coupon.toFixed(2)}%`],
    ['发行规模', bond && `${bond.size}亿`],
    ['债券评级', bond?.rating],
    ['基金公司', fund && companyName(fund.house)],
    isOpenFund(security)
      ? ['成立日期', dashed(foundingOf(security))]
      : ['上市日期', dayText(listingDay(security))],
    ['到期日期', bond ? dayText(bond.matures) : expiry ? dashed(expiry) : undefined],
  ]
  // Only rows with a value are kept, so a share shows no coupon and a security without an expiry
  // no end date.
  return facts.filter(([, value]) => value)
}

const DAYS = 10

/** The latest day first. */
function pricesOf({ market, bars }: QuoteSource, security: Security): Row[] {
  // Days are counted by the index of the security's own market; today's bar is the one still
  // running.
  const today = market.moment(security).dayIndex
  const price = (units: number) => (units / unitOf(security)).toFixed(security.kind.decimals)
  /** Changes are those of the charts: a contract's running day counts from its settlement, earlier ones from closes. */
  const baseOf = (dayIndex: number, previous: number) =>
    dayIndex === today && isContract(security) ? market.previousSettlement(security) : previous
  // The change is taken from unrounded units, not from the printed prices: 1030 against a base of
  // 1000 gives 3.00%.
  const change = (close: number, base: number) => rateText(percent(close - base, base))
  // The listing day itself counts, hence the 1: listed at index 100 and seen at 102, a security
  // has three days. If it is listed later than today, the count falls to zero or below and the
  // table has no rows.
  const count = Math.min(DAYS, today - listingIndex(security) + 1)
  // `back` starts at 0 for today, which puts the latest day first. Days without a bar are dropped
  // afterwards and not replaced by earlier ones, so there can be fewer rows than `count`.
  return Array.from({ length: Math.max(0, count) }, (_, back) =>
    bars.dayBar(security, today - back),
  )
    .filter((bar) => bar !== null)
    .map(({ time, dayIndex, previous, open, high, low, close }) => [
      dashed(time),
      ...[open, high, low, close].map(price),
      change(close, baseOf(dayIndex, previous)),
    ])
}

/**
 * Escaping happens here for all cells, so callers pass plain text; markup in a cell would be shown
 * as text.
 */
const lineOf = (row: Row, tag = 'td') =>
  `<tr>${row.map((cell = '') => `<${tag}>${escape(cell)}</${tag}>`).join('')}</tr>`

const tableOf = (rows: Row[], head?: Row) =>
  `<table>${head ? lineOf(head, 'th') : ''}${rows.map((row) => lineOf(row)).join('')}</table>`

function noticesOf(source: QuoteSource, gilCode: string) {
  const { dataList } = listNews(source, 'bulletin')({ gilCode, pageSize: 6 }).data
  const items = dataList.map(
    ({ title, publishDate }) => `<li>${escape(title)} <small>${publishDate}</small></li>`,
  )
  return `<h2>公告</h2><ul>${items.join('')}</ul>`
}

/**
 * Open-end funds have their own table of net values, with their own head; both kinds give the same
 * shape, so the caller need not tell them apart.
 */
function daysOf(source: QuoteSource, security: Security) {
  const head = ['日期', '开盘', '最高', '最低', '收盘', '涨幅']
  return isOpenFund(security)
    ? fundDays(source, security, DAYS)
    : { head, rows: pricesOf(source, security) }
}

/** What a security is, and its last days; of a listed company also its notices. */
export function researchContent(source: QuoteSource, params: Params): string {
  const code = text(params, 'code')
  const security = findSubject(source, code)
  if (!security) return `<h1>深度资料</h1><p>没有找到 ${escape(code)} 的资料。</p>`
  const offers = fileOffer(files.shares, { market: security.market }) + fileOffer(files.deals)
  // A sample carries the `gilCode` of its peer, which differs from the code asked for. This keeps
  // the notices of the peer from appearing under the sample's name.
  const hasNotices = isCompany(security) && security.gilCode === code
  const { head, rows } = daysOf(source, security)
  // The page script replaces the elements of class `prices` one by one, by index. Their number and
  // order must therefore be the same in each answer for a code: first the tile, then the table of
  // days. What lies outside them is not renewed while the address stays the same.
  return `<h1>${escape(security.name)} ${escape(code)}</h1>
    <div class="tiles prices">${tile(source, security)}</div>
    <h2>概况</h2>${tableOf(factsOf(source, security))}
    <h2>下载</h2><p class="row">${offers}</p>
    ${hasNotices ? noticesOf(source, code) : ''}
    <h2>近期行情</h2><div class="prices">${tableOf(rows, head)}</div>`
}
