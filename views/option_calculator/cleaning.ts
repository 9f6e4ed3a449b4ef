import { plainNumber } from '@/dictionaries/format/typed'

/** The number in a text: a minus counts only before it, and only the first point behind a digit. NaN without digits. */
function numberIn(text: string, unwanted: RegExp): number {
  const kept = plainNumber(text).replace(unwanted, '').replace(/^\.+/, '')
  const [whole = '', ...decimals] = kept.replaceAll('-', '').replace(/^\.+/, '').split('.')
  return whole ? Number(`${kept.startsWith('-') ? '-' : ''}${whole}.${decimals.join('')}0`) : NaN
}

const signed = (text: string) => numberIn(text, /[^\d.-]/g) || 0

/** What each kind of field makes of what was typed. */
export const cleaning = {
  rate: signed,
  price: (text: string) => Math.max(0, signed(text)),
  average: (text: string) => numberIn(text, /[^\d.]/g) || 0,
  days: (text: string) => Math.max(1, numberIn(text, /[^\d-]/g) || 1),
}
