/** How this build writes quotes: with native quotes a figure is not cut to eight digits. */
import { fixDecimals, handlePrecision as inEightDigits } from '@/dictionaries/format/fields'
import * as fields from '@/dictionaries/format/quoteField'
import { isHQ } from '../flags'

const uncut =
  <Text>(write: (...values: Parameters<typeof fields.quoteField>) => Text): typeof write =>
  (field, record, options) =>
    write(field, record, { ...options, isUncut: true })

export const handlePrecision: typeof inEightDigits = isHQ ? fixDecimals : inEightDigits
export const quoteField = isHQ ? uncut(fields.quoteField) : fields.quoteField
export const quoteFieldText = isHQ ? uncut(fields.quoteFieldText) : fields.quoteFieldText
