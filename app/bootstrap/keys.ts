import type { KeyCombinations } from '@/contract/zuf'
import { channel } from './channel'

const names: Record<number, string> = {
  8: 'backspace',
  9: 'tab',
  13: 'enter',
  16: 'shift',
  17: 'ctrl',
  18: 'alt',
  20: 'capslock',
  27: 'esc',
  32: 'space',
  33: 'pageup',
  34: 'pagedown',
  35: 'end',
  36: 'home',
  37: 'left',
  38: 'up',
  39: 'right',
  40: 'down',
  45: 'ins',
  46: 'del',
  91: 'meta',
  93: 'meta',
  224: 'meta',
  106: '*',
  107: '+',
  109: '-',
  110: '.',
  111: '/',
  186: ';',
  187: '=',
  188: ',',
  189: '-',
  190: '.',
  191: '/',
  192: '`',
  219: '[',
  220: '\\',
  221: ']',
  222: "'",
}
for (let key = 1; key <= 19; key++) names[111 + key] = `f${key}`
for (let digit = 0; digit <= 9; digit++) names[96 + digit] = String(digit)

const nameOf = (code: number) => names[code] ?? String.fromCharCode(code).toLowerCase()

/** "ctrl+s" and "s+ctrl" are the same combination. */
const topicOf = (keys: string[]) => `shortcuts:${keys.sort().join('+')}` as const

const modifiers = ['ctrl', 'alt', 'shift', 'meta'] as const

/** "shortcuts:ctrl+s" for a press of that combination. */
export const topicOfPress = (event: KeyboardEvent) =>
  topicOf([
    ...modifiers.filter((modifier) => event[`${modifier}Key`]),
    nameOf(typeof event.which === 'number' ? event.which : event.keyCode),
  ])

/** No combination at all stands for every key press. */
const topicFor = (combination: string | null | false | undefined) =>
  !combination || combination === 'all' ? 'shortcuts:all' : topicOf(combination.split('+'))

let wantsAll = false

export const shortcuts: KeyCombinations = {
  register(combination, handler) {
    const topic = topicFor(combination)
    wantsAll ||= topic === 'shortcuts:all'
    return channel.subscribe(topic, handler)
  },
  unregister: (combination, slot) => channel.unSubscribe(topicFor(combination), slot),
}

export function listenToKeys() {
  document.addEventListener('keydown', (event) => {
    if (wantsAll) channel.publish('shortcuts:all', event)
    channel.publish(topicOfPress(event))
  })
}
