import { chinese } from './chinese'
import { english } from './english'

/** Texts by their keys, in groups; a path such as "login.password" leads to one. */
export interface LanguagePack {
  readonly [name: string]: string | LanguagePack
}

/** Packs by the language that the platform reports. */
export const langMap: Readonly<Record<string, LanguagePack>> = {
  'ZH-CN': chinese,
  'EN-US': english,
  EN: english,
}

function find(pack: LanguagePack, path: readonly string[]): string | undefined {
  let found: string | LanguagePack | undefined = pack
  for (const name of path) found = typeof found === 'object' ? found[name] : undefined
  return typeof found === 'string' ? found : undefined
}

/**
 * The text of a key in the platform's language, with `arg` in the place of "%s". What another language
 * lacks is read in Chinese; an unknown key gives an empty text. @public
 */
export function getLangeValue(key: string, arg?: unknown): string {
  const pack = langMap[navigator.language.toUpperCase()] ?? chinese
  const path = key.split('.')
  const text = find(pack, path) ?? find(chinese, path) ?? ''
  return text.replace('%s', () => String(arg))
}
