/*
 * Fetches fund figures in two steps, because the annualized return needs a start date that differs
 * from fund to fund. The first query yields the creation times, and the second asks for the common
 * columns plus one annualized column for each fund found. Column names come back in lower case, so
 * aliases are lowered before a value is looked up. Each finished record goes to `take` under a key
 * that ends in QPLRVT.
 */
import { splitKey } from '@/dictionaries/identity/securities'
import { AddDays, FormatRangeDateText, TodayRangeNumber } from '@/dictionaries/time/ranges'
import type { Take } from '../delivery'
import { liveRequests } from '../requests'

interface Column {
  indicator: string
  alias: string
  parameters?: Record<string, string>
  /** The record's members that take the value; the alias alone without them. */
  members?: string[]
}

const yesterday = () => FormatRangeDateText(AddDays(TodayRangeNumber(), -1))

/** Growth is known to spreadsheets by one name and to boards by another. */
const growth = (indicator: string, alias: string, member: string): Column => ({
  indicator,
  alias,
  members: [alias, member],
})

/**
 * A function and not a constant, since `yesterday()` has to be worked out for each query: a page
 * left open overnight would otherwise keep asking for an old date.
 */
const columns = (): Column[] => [
  { indicator: '31547', alias: 'Fund_NAV' },
  { indicator: '31547', alias: 'Fund_PrevNAV', parameters: { TradingDate: yesterday() } },
  { indicator: '32095', alias: 'Fund_CumulativeNAV' },
  { indicator: '31513', alias: 'Fund_NGRLast1W' },
  growth('31517', 'Fund_NGRLast1M', 'change_rate_1month'),
  growth('31519', 'Fund_NGRLast3M', 'change_rate_3month'),
  growth('31499', 'Fund_NGRLast6M', 'change_rate_6month'),
  growth('31523', 'Fund_NGRLast1Y', 'change_rate_1year'),
  { indicator: '31501', alias: 'Fund_NGRLast2Y', members: ['change_rate_2year'] },
  growth('31503', 'Fund_NGRLast3Y', 'change_rate_3year'),
  { indicator: '31505', alias: 'Fund_NGRLast5Y' },
  { indicator: '31509', alias: 'Fund_NGRSinceInception' },
  { indicator: '31484', alias: 'Fund_LastSize', parameters: { Unit: '4' } },
  { indicator: '31557', alias: 'Fund_Yield' },
  { indicator: '31559', alias: 'Fund_7DaysYield' },
  { indicator: '31521', alias: 'change_rate_thisyear' },
]

/** Since the fund was made: each fund has a column of its own. */
const ANNUALIZED = 'Fund_AnnualizedReturn'
/**
 * The columns of all funds share one indicator, so the fund's code in the alias keeps them apart.
 * `queryFundNav` builds the same name again to find the value.
 */
const annualized = ({ secucode, createTime }: FundStart): Column => ({
  indicator: '38702',
  alias: `${ANNUALIZED}_${secucode}`,
  parameters: { BeginDate: createTime },
})

export interface FundStart {
  secucode: string
  createTime: string
}

/** The rows of some indicators, their columns named in lower case; none when the query did not run. */
async function query(codes: string[], asked: Column[]): Promise<Record<string, unknown>[]> {
  const { code, data } = await liveRequests().getFundKline({
    ApiName: 'DataBrowser',
    WriteType: 'json2',
    Version: '2',
    Compress: false,
    Sorts: [{ Field: 'secucode', Sort: 'asc' }],
    IndicatorExps: asked.map(({ indicator, alias, parameters = {} }) => ({
      Code: indicator,
      Params: parameters,
      Alias: alias,
    })),
    SectorNums: [[]],
    GilCodes: codes,
  })
  return code === '200' ? data.rows : []
}

export async function queryFundCreateTime(codes: string[]): Promise<FundStart[]> {
  const rows = await query(codes, [{ indicator: '30947', alias: 'createTime' }])
  return rows.map(({ secucode, createtime }) => ({
    secucode: secucode as string,
    createTime: createtime as string,
  }))
}

export async function queryFundNav(codes: string[], starts: FundStart[], take: Take) {
  const common = columns()
  // With three funds this asks for 16 + 3 = 19 columns, and of the three annualized ones a row is
  // read only for its own fund's.
  for (const row of await query(codes, [...common, ...starts.map(annualized)])) {
    const secucode = row.secucode as string
    const { prod_code } = splitKey(secucode)
    const key = `${prod_code}.QPLRVT`
    const record: Record<string, unknown> = {
      prod_name: row.secuabbr,
      hq_type_code: 'QPLRVT',
      prod_code_all: key,
      prod_code,
      display_prod_code: prod_code,
      [ANNUALIZED]: row[`${ANNUALIZED}_${secucode}`.toLowerCase()],
    }
    // `Fund_NGRLast1M` is read from `fund_ngrlast1m` and written to both `Fund_NGRLast1M` and
    // `change_rate_1month`; `Fund_NGRLast2Y` fills `change_rate_2year` alone, as its members leave
    // the alias out.
    for (const { alias, members = [alias] } of common)
      for (const member of members) record[member] = row[alias.toLowerCase()]
    take(key, record)
  }
}

/** What the spreadsheet add-in shows of funds. */
export async function queryFundValues(codes: string[], take: Take) {
  const starts = await queryFundCreateTime(codes)
  // When the first query fails or finds no fund, the second is not sent and `take` hears nothing.
  if (starts.length) await queryFundNav(codes, starts, take)
}
