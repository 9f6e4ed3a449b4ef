/*
 * Walks one list of tabs through shares, indices and an empty list, to show that each kind gets
 * its own choice back, and that a kind without one falls to the first tab if no earlier choice
 * fits.
 */
import { expect, test } from 'vitest'
import { ref } from 'vue'
import { words } from '@/dictionaries/words'
import { useChosenTab } from './useChosenTab'

test('a tab stands as it was chosen for that kind of security, whatever was looked at meanwhile', () => {
  const shown = ref('盘口 资金 基本面')
  const tabs = () =>
    words(shown.value).map((name) => ({ name, component: 'quote-handicap' as const }))
  const { chosen, choose } = useChosenTab(tabs, () =>
    /指数/.test(shown.value) ? 'index' : 'share',
  )
  const nameOn = (names: string) => ((shown.value = names), chosen.value?.name)

  choose({ name: '资金' })
  expect(nameOn('盘口 指数')).toBe('盘口')
  expect(nameOn('盘口 资金 基本面')).toBe('资金')
  nameOn('盘口 指数')
  choose({ name: '指数' })
  expect(nameOn('')).toBe(undefined)
  expect(nameOn('盘口 资金')).toBe('资金')
  expect(nameOn('盘口 指数')).toBe('指数')
})
