/*
 * Numbers the kinds of data that a script can wait for and translates arguments written in scripts
 * into those numbers. The ids are derived from the order of one list of names, and the tables for
 * FINANCE and MARGIN refer to them by name. The lookup functions accept unknown values, convert
 * them, and return undefined for what is not supported, which leaves the reaction to the caller. A
 * job record combines such an id with the details that its kind needs.
 */
import type { ExpressionNode } from './nodes'
import type { ScriptPosition } from './scriptError'

/**
 * The position in this list plus one is the id: the first name gets 1 and the last gets 34.
 * Inserting a name shifts the ids after it, and the list must not grow past 100 names, because
 * news jobs start at 101.
 */
const jobNames = [
  'JOB_DOWNLOAD_SYMBOL_DATA',
  'JOB_DOWNLOAD_INDEX_DATA',
  'JOB_DOWNLOAD_SYMBOL_LATEST_DATA',
  'JOB_DOWNLOAD_LATEST_INDEX_DATA',
  'JOB_DOWNLOAD_SYMBOL_DAY_DATA',
  'JOB_DOWNLOAD_INDEX_INCREASE_DATA',
  'JOB_DOWNLOAD_HK_TO_SHSZ',
  'JOB_DOWNLOAD_VOLR_DATA',
  'JOB_DOWNLOAD_GROUP_DATA',
  'JOB_DOWNLOAD_SECTION_SF',
  'JOB_DOWNLOAD_FLOW_EQUITY_DATA',
  'JOB_DOWNLOAD_CAPITAL_DATA',
  'JOB_DOWNLOAD_TOTAL_EQUITY_DATA',
  'JOB_DOWNLOAD_FLOW_MARKETVALUE_DATA',
  'JOB_DOWNLOAD_MARKETVALUE_DATA',
  'JOB_DOWNLOAD_EXCHANGE_DATA',
  'JOB_DOWNLOAD_PER_U_PROFIT_DATA',
  'JOB_DOWNLOAD_PER_NETASSET_DATA',
  'JOB_DOWNLOAD_PER_C_RESERVE_DATA',
  'JOB_DOWNLOAD_PER_S_EARNING_DATA',
  'JOB_DOWNLOAD_PER_S_EARNING2_DATA',
  'JOB_DOWNLOAD_N_PROFIT_DATA',
  'JOB_DOWNLOAD_AL_RATIO_DATA',
  'JOB_DOWNLOAD_PROFIT_YOY_DATA',
  'JOB_DOWNLOAD_DIVIDEND_YIELD_DATA',
  'JOB_DOWNLOAD_SHAREHOLDER_DATA',
  'JOB_DOWNLOAD_MARGIN_BALANCE',
  'JOB_DOWNLOAD_MARGIN_RATE',
  'JOB_CUSTOM_VARIANT_DATA',
  'JOB_CUSTOM_FUNCTION_DATA',
  'JOB_DOWNLOAD_CUSTOM_API_DATA',
  'JOB_EXECUTE_INDEX',
  'JOB_DOWNLOAD_OTHER_SYMBOL_DATA',
  'JOB_DOWNLOAD_RELEASE_DATE_DATA',
] as const

/**
 * Derived from the list, so a misspelt job name fails type checking. The cast on the record below
 * is needed because Object.fromEntries loses the exact keys.
 */
type JobName = (typeof jobNames)[number]

/** One piece of data that a script needs before it can be evaluated. */
export const ScriptJobId = Object.fromEntries(jobNames.map((name, i) => [name, i + 1])) as Record<
  JobName,
  number
>

/**
 * Only ID is present on every job; which other fields are filled depends on its kind.
 */
export interface ScriptJob {
  ID: number
  Name?: string
  Args?: ExpressionNode[]
  FunctionName?: string
  /** The counts belong to the security itself. */
  IsSelfSymbol?: boolean
  Token?: ScriptPosition
  /** Fields of one report period. */
  SF?: { Key: string } & SectionFinance
  /** Filled while the job is served: the security that it is for. */
  Symbol?: string | number
}

export interface ReportPeriod {
  Year: number
  Quarter: number
}

/**
 * One record can gather several fields of the same period, and the set keeps a field asked for
 * twice only once.
 */
export interface SectionFinance {
  Period: ReportPeriod
  Fields: Set<number>
}

/** The first argument of FINANCE. */
const financeJobs: Record<number, number> = {
  1: ScriptJobId.JOB_DOWNLOAD_TOTAL_EQUITY_DATA,
  7: ScriptJobId.JOB_DOWNLOAD_FLOW_EQUITY_DATA,
  9: ScriptJobId.JOB_DOWNLOAD_AL_RATIO_DATA,
  18: ScriptJobId.JOB_DOWNLOAD_PER_C_RESERVE_DATA,
  30: ScriptJobId.JOB_DOWNLOAD_N_PROFIT_DATA,
  32: ScriptJobId.JOB_DOWNLOAD_PER_U_PROFIT_DATA,
  33: ScriptJobId.JOB_DOWNLOAD_PER_S_EARNING2_DATA,
  34: ScriptJobId.JOB_DOWNLOAD_PER_NETASSET_DATA,
  38: ScriptJobId.JOB_DOWNLOAD_PER_S_EARNING_DATA,
  40: ScriptJobId.JOB_DOWNLOAD_FLOW_MARKETVALUE_DATA,
  41: ScriptJobId.JOB_DOWNLOAD_MARKETVALUE_DATA,
  42: ScriptJobId.JOB_DOWNLOAD_RELEASE_DATE_DATA,
  43: ScriptJobId.JOB_DOWNLOAD_PROFIT_YOY_DATA,
  45: ScriptJobId.JOB_DOWNLOAD_DIVIDEND_YIELD_DATA,
  100: ScriptJobId.JOB_DOWNLOAD_SHAREHOLDER_DATA,
}

/** The first argument of MARGIN. */
const marginJobs: Record<number, number> = {
  1: ScriptJobId.JOB_DOWNLOAD_MARGIN_BALANCE,
  2: ScriptJobId.JOB_DOWNLOAD_MARGIN_RATE,
}

/** News statistics are numbered 1 to 6 in scripts; their jobs stand apart from all others. */
const NEWS_JOBS = 100

const sectionFields: Record<string, number> = {
  EPS: 1,
  NETASSET: 2,
  REVENUE: 3,
  PROFIT: 4,
  ROE: 5,
  CASHFLOW: 6,
}

/**
 * Number and text work alike: 7 and '7' both give JOB_DOWNLOAD_FLOW_EQUITY_DATA, which is 11. A
 * value that is no number becomes NaN and finds nothing.
 */
export function GetFinnanceJobID(id: unknown): number | undefined {
  return financeJobs[Number(id)]
}

export function GetMarginJobID(id: unknown): number | undefined {
  return marginJobs[Number(id)]
}

/**
 * 1 gives 101 and 6 gives 106; 0, 7 and NaN fall outside the range and give undefined.
 */
export function GetNewsAnalysisID(id: unknown): number | undefined {
  const number = Number(id)
  return number >= 1 && number <= 6 ? NEWS_JOBS + number : undefined
}

/**
 * The year must be 1990 or later and the quarter exactly 1, 2, 3 or 4. Text such as '3' is
 * converted first, and NaN fails the test.
 */
export function GetSectionReportPeriod(year: unknown, quarter: unknown): ReportPeriod | undefined {
  const period = { Year: Number(year), Quarter: Number(quarter) }
  const isValid = period.Year >= 1990 && [1, 2, 3, 4].includes(period.Quarter)
  return isValid ? period : undefined
}

/**
 * Case does not matter: 'roe' and 'ROE' both give 5. A missing field turns into the text
 * UNDEFINED, which is not in the table.
 */
export function GetSectionFinanceID(field: unknown): number | undefined {
  return sectionFields[String(field).toUpperCase()]
}
