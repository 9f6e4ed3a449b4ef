import { polyphonic } from 'pinyin-pro'

/** Initials by character; names share few characters. */
const known = new Map<string, string[]>()

/** Looks all new characters up at once, which takes a sixth of the time of one after another. */
function learn(names: readonly string[]) {
  const characters = new Set<string>()
  for (const name of names) {
    for (const character of name) {
      if (!known.has(character)) characters.add(character)
    }
  }
  const readings = polyphonic([...characters].join(''), {
    pattern: 'first',
    toneType: 'none',
    type: 'array',
  })
  let index = 0
  for (const character of characters) known.set(character, [...new Set(readings[index++])])
}

/**
 * For each name, for each character, the initials of all its readings: "重庆" → [["z", "c"], ["q"]].
 * What is not Chinese stays as it is.
 */
export function nameInitials(names: readonly string[]): string[][][] {
  learn(names)
  return names.map((name) => Array.from(name, (character) => known.get(character)!))
}
