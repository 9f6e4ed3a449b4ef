import { pinyin } from 'pinyin-pro'

/** A name with many readings of many characters would have thousands of keys that nobody types. */
const MOST_KEYS = 64

const known = new Map<string, string[]>()

/** The first letters of a character's readings; any other character stands for itself. */
function lettersOf(character: string): string[] {
  let letters = known.get(character)
  if (!letters) {
    const readings = pinyin(character, {
      pattern: 'first',
      toneType: 'none',
      type: 'array',
      multiple: true,
    })
    known.set(character, (letters = [...new Set(readings)]))
  }
  return letters
}

export const initialsOf = (text: string) => [...text].map(lettersOf)

/** Every way to write a name by its initial letters. */
export function searchKeys(name: string): string[] | undefined {
  if (!name) return undefined
  return initialsOf(name).reduce<string[]>(
    (keys, letters) =>
      keys.length * letters.length > MOST_KEYS
        ? keys.map((key) => key + letters[0])
        : keys.flatMap((key) => letters.map((letter) => key + letter)),
    [''],
  )
}
