import { plainNumber } from '@/dictionaries/format/typed'

const isNumberField = (target: EventTarget | null): target is HTMLInputElement =>
  (target as Element).matches('input[type=number]')

/** Thousands have three digits behind them, and decimals any other number. */
const withoutComma = (before: string, behind: string) =>
  before + (behind.length === 3 ? '' : '.') + behind

/** What stands before the comma that is being typed into a field. */
const beforeComma = new WeakMap<EventTarget, string>()
const forgetComma = ({ target }: Event) => void beforeComma.delete(target!)

/** Up to three digits may be thousands, "1,500", and so may what follows upon their comma. */
const mayBeThousands = (field: HTMLInputElement) =>
  (beforeComma.has(field) ? /^-?\d+$/ : /^-?[1-9]\d{0,2}$/).test(field.value)

/** The engine shows no comma: with each digit behind it, the field shows the number that it makes. */
function settleComma(event: Event) {
  const field = event.target as HTMLInputElement
  const before = beforeComma.get(field)
  if (!before) return
  const [, behind] = new RegExp(`^${before}\\.?(\\d+)$`).exec(field.value) ?? []
  if (!behind || (event as InputEvent).inputType !== 'insertText') return forgetComma(event)
  const meant = withoutComma(before, behind)
  if (meant === field.value) return
  field.select()
  document.execCommand('insertText', false, meant)
}

/**
 * The engine drops the full stop of a Chinese keyboard from a field for numbers, and 12。5 would become 125. So it does
 * with a comma.
 */
export function keepDecimalPoints() {
  const keep = (event: InputEvent) => {
    const { data, target } = event
    if (!data || !event.cancelable || !isNumberField(target)) return
    const usual = plainNumber(data)
    const isComma = usual === ','
    if (usual === data && !isComma) return
    event.preventDefault()
    if (isComma && mayBeThousands(target)) beforeComma.set(target, target.value)
    else document.execCommand('insertText', false, isComma ? '.' : usual)
  }
  document.addEventListener('beforeinput', keep, true)
  document.addEventListener('input', settleComma, true)
  document.addEventListener('focusout', forgetComma, true)
}
