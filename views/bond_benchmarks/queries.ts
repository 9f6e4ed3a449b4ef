/*
 * Builds query names and fields from the user's selection, where having a rating is what makes it
 * a credit bond.
 */
import { queryRows } from '@/market_data/requests/dataBrowser'
import type { BenchmarkSelection } from './benchmarks'

export const askBenchmarks = <Row = Record<string, unknown>>(name: string, fields: object) =>
  queryRows<Row>(`FT.Bondamentals.Quotation.BenchmarkOf${name}`, fields)

export const isCredit = ({ subjectRating }: BenchmarkSelection) => subjectRating !== undefined

/** What the names of a benchmark's queries begin with. */
export const debtOf = (selection: BenchmarkSelection) =>
  isCredit(selection) ? 'CreditDebt' : 'InterestRateDebt'

/**
 * Encodes the rating, so AA+ is sent as AA%2B. For rate bonds it stays undefined.
 */
export const fieldsOf = ({ bondType, remainingTerm, subjectRating }: BenchmarkSelection) => ({
  BondType: bondType,
  RemainingTerm: remainingTerm,
  SubjectRating: subjectRating && encodeURIComponent(subjectRating),
})
