import { inUsualWidth } from '@/dictionaries/format/typed'

/** The engine drops the full stop of a Chinese keyboard from a field for numbers, and 12。5 would become 125. */
export function keepDecimalPoints() {
  const keep = (event: InputEvent) => {
    const { data, target } = event
    if (!data || !event.cancelable || !(target as Element).matches('input[type=number]')) return
    const usual = inUsualWidth(data)
    if (usual === data) return
    event.preventDefault()
    document.execCommand('insertText', false, usual)
  }
  document.addEventListener('beforeinput', keep, true)
}
