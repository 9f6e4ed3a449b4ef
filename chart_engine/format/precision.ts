import {
  g_CBOTTimeData,
  g_COMEXTimeData,
  g_NYBOTTimeData,
  g_NYMEXTimeData,
} from '@/dictionaries/market/futuresExchanges'
import {
  IsBIT,
  IsCBOT,
  IsChinaFutures,
  IsCOMEX,
  IsET,
  IsFHK,
  IsForeignCurrency,
  IsFTSE,
  IsNYBOT,
  IsNYMEX,
  IsSHO,
  IsSHSZFund,
} from '@/dictionaries/market/keyTests'

type Rule = [fits: (key: string) => boolean, decimals: number | ((key: string) => number)]

/** The first market that fits decides. */
const rules: Rule[] = [
  [IsSHSZFund, 3],
  [IsSHO, 4],
  [IsChinaFutures, 0],
  [IsFHK, 0],
  [IsFTSE, 0],
  [IsBIT, 2],
  [IsET, 2],
  [IsForeignCurrency, 4],
  [IsNYMEX, g_NYMEXTimeData.GetDecimal],
  [IsCOMEX, g_COMEXTimeData.GetDecimal],
  [IsNYBOT, g_NYBOTTimeData.GetDecimal],
  [IsCBOT, g_CBOTTimeData.GetDecimal],
]

const DEFAULT_DECIMALS = 2

const isGiven = (value: unknown) => value === 0 || Boolean(value)

/** Decimals of a price: those that came with the data, else those of the market. */
export function GetfloatPrecision(
  record: { Px_precision?: number | null } | null | undefined,
  symbol: string | null | undefined,
): number {
  if (!symbol) return DEFAULT_DECIMALS
  if (isGiven(record?.Px_precision)) return Number(record!.Px_precision)
  const key = symbol.toUpperCase()
  const decimals = rules.find(([fits]) => fits(key))?.[1] ?? DEFAULT_DECIMALS
  return typeof decimals === 'function' ? decimals(key) : decimals
}

/** Decimals of an index value: the larger it is, the fewer. */
export const GetIndexPrecision = (_record: unknown, value: number): number =>
  value < 100 ? 2 : value < 1000 ? 1 : 0
