import { inUsualWidth } from '@/dictionaries/format/typed'

const isNumberField = (target: EventTarget | null): target is HTMLInputElement =>
  (target as Element).matches('input[type=number]')

/** What stood in a field when a comma was typed behind it. */
const beforeComma = new WeakMap<HTMLInputElement, string>()

/** Up to three digits may be thousands: "1,500". What follows tells, once the field is left. */
const mayBeThousands = (field: HTMLInputElement) =>
  beforeComma.has(field) || /^-?\d{0,3}$/.test(field.value)

/** Thousands have three digits behind them, and decimals any other number. */
function settleComma({ target }: Event) {
  if (!isNumberField(target)) return
  const before = beforeComma.get(target)
  beforeComma.delete(target)
  if (!before || !target.value.startsWith(before)) return
  const behind = target.value.slice(before.length)
  if (!/^\d+$/.test(behind) || behind.length === 3) return
  target.value = `${before}.${behind}`
  target.dispatchEvent(new Event('input', { bubbles: true }))
}

/**
 * The engine drops the full stop of a Chinese keyboard from a field for numbers, and 12。5 would become 125. So it does
 * with a comma.
 */
export function keepDecimalPoints() {
  const keep = (event: InputEvent) => {
    const { data, target } = event
    if (!data || !event.cancelable || !isNumberField(target)) return
    let usual = inUsualWidth(data)
    if (usual === ',') {
      if (mayBeThousands(target)) beforeComma.set(target, target.value)
      else usual = '.'
    }
    if (usual === data) return
    event.preventDefault()
    document.execCommand('insertText', false, usual)
  }
  document.addEventListener('beforeinput', keep, true)
  document.addEventListener('change', settleComma, true)
}
