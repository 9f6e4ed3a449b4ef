import { nameInitials } from './initials'

/** A name with many readings of many characters would have thousands of keys that nobody types. */
const MOST_KEYS = 64

const combine = (letters: readonly string[][]) =>
  letters.reduce<string[]>(
    (keys, readings) =>
      keys.length * readings.length > MOST_KEYS
        ? keys.map((key) => key + readings[0])
        : keys.flatMap((key) => readings.map((reading) => key + reading)),
    [''],
  )

/** For each name every way to write it by its initial letters. */
export const searchKeys = (names: readonly string[]) => nameInitials(names).map(combine)
