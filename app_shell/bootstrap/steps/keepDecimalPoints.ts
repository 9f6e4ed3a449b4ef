import { inUsualWidth } from '@/dictionaries/format/typed'

const isNumberField = (target: EventTarget | null): target is HTMLInputElement =>
  (target as Element).matches('input[type=number]')

/** What stood in a field when a comma was typed behind it. */
const beforeComma = new WeakMap<HTMLInputElement, string>()

/** Up to three digits may be thousands: "1,500". What follows tells, once the field is left. */
const mayBeThousands = (text: string) => /^-?[1-9]\d{0,2}$/.test(text)

/** Thousands have three digits behind them, and decimals any other number. */
const areDecimals = (digits: string) => /^\d+$/.test(digits) && digits.length !== 3

function settleComma({ target }: Event) {
  if (!isNumberField(target)) return
  const before = beforeComma.get(target)
  beforeComma.delete(target)
  const behind = target.value.slice(before?.length)
  if (!before || !areDecimals(behind)) return
  target.value = `${before}.${behind}`
  target.dispatchEvent(new Event('input', { bubbles: true }))
}

/** Nobody sees the comma: who has taken back what stood before it, or left the field, types another number. */
function forgetComma({ target, type }: Event) {
  if (!isNumberField(target)) return
  const isKept = type === 'input' && target.value.startsWith(beforeComma.get(target) ?? '')
  if (!isKept) beforeComma.delete(target)
}

/** A number that is pasted is there at once. */
const withPoint = (text: string) =>
  text.replace(/^\s*(-?\d*),(\d+)\s*$/, (whole, before: string, behind: string) =>
    mayBeThousands(before) && !areDecimals(behind) ? whole : `${before}.${behind}`,
  )

/**
 * The engine drops the full stop of a Chinese keyboard from a field for numbers, and 12。5 would become 125. So it does
 * with a comma.
 */
export function keepDecimalPoints() {
  const keep = (event: InputEvent) => {
    const { data, target } = event
    if (!data || !event.cancelable || !isNumberField(target)) return
    let usual = withPoint(inUsualWidth(data))
    if (usual === ',') {
      if (beforeComma.has(target) || mayBeThousands(target.value))
        beforeComma.set(target, target.value)
      else usual = '.'
    }
    if (usual === data) return
    event.preventDefault()
    document.execCommand('insertText', false, usual)
  }
  document.addEventListener('beforeinput', keep, true)
  document.addEventListener('change', settleComma, true)
  for (const type of ['input', 'focusout']) document.addEventListener(type, forgetComma, true)
}
