// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest'
import { chinese } from './chinese'
import { english } from './english'
import { getLangeValue, type LanguagePack } from './languagePlugin'
import { createTranslation } from './translation'

afterEach(() => vi.unstubAllGlobals())

/**
 * Flattens a pack into full paths, so `{ login: { password: '…' } }` gives `login.password`; the
 * groups themselves are not listed.
 */
const keysOf = (pack: LanguagePack, path = ''): string[] =>
  Object.entries(pack).flatMap(([name, value]) =>
    typeof value === 'string' ? path + name : keysOf(value, `${path}${name}.`),
  )

// `zh-TW` and `en-GB` have no pack of their own and read the Chinese one. `i.tree` names a group,
// not a text, so it gives an empty string just as an unknown path does.
it.each([
  ['zh-CN', 'login.password', '请输入密码'],
  ['en-US', 'login.password', 'Enter your password'],
  ['en', 'common.billion', '亿'],
  ['zh-TW', 'common.tenThousand', '万'],
  ['en-GB', 'common.tenThousand', '万'],
  ['en-US', 'codeInfo.riseDown', '涨跌'],
  ['zh-CN', 'i.tree.loading', '加载中'],
  ['zh-CN', 'i.tree', ''],
  ['zh-CN', 'nowhere.at.all', ''],
])('in %s, %s reads "%s"', (language, key, text) => {
  vi.stubGlobal('navigator', { language })
  expect(getLangeValue(key)).toBe(text)
})

it('translates only what there is', () => {
  const known = new Set(keysOf(chinese))
  expect(keysOf(english).filter((key) => !known.has(key))).toEqual([])
})

it('gives components Chinese texts in both locales, and lets the kit bring its own', () => {
  const { t } = createTranslation('en', { tick: { tick: 'from the kit' } }).global
  // The locale is `en`, yet both locales share one set of texts. The kit replaces only the group
  // `tick`, so `codeInfo` stays.
  expect(t('login.password')).toBe('请输入密码')
  expect(t('codeInfo.pageUpDown')).toBe(chinese.codeInfo.pageUpDown)
  expect(t('tick.tick')).toBe('from the kit')
})
