/*
 * Lists the pinyin readings of a text, character by character and without tones.
 */
import type { PinyinPlugin } from '@/contract/services/plugins'

/** The dictionary is large: it loads with the first question. */
export const pinyin: PinyinPlugin = async (text, { style = 'normal', heteronym = false } = {}) => {
  const { pinyin: convert } = await import('pinyin-pro')
  const pattern = style === 'first-letter' ? 'first' : 'pinyin'
  return [...text].map((character) => {
    const readings = convert(character, {
      pattern,
      toneType: 'none',
      type: 'array',
      multiple: true,
    })
    // Readings that differed in tone, or after their first letter, are now equal, hence the set.
    return heteronym ? [...new Set(readings)] : readings.slice(0, 1)
  })
}
