// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { chosenStyles } from './skinColors'

// Both skins set the same variable under their own theme class, so each colour has to be looked up
// under either class, whichever is active.
test('a colour that either skin gives is not chosen, any other is', () => {
  const rules = { white: '#1d64d0', blue: '#5aa9ff' }
  for (const [skin, color] of Object.entries(rules))
    document.head.append(
      Object.assign(document.createElement('style'), {
        textContent: `.theme-${skin} { --quote-chart-index-MA2-color: ${color} }`,
      }),
    )
  const styles = [...Object.values(rules), '#123456'].map((color) => ({
    name: 'DIF',
    lineWidth: 2,
    color,
  }))
  expect(chosenStyles(styles).map(({ color }) => color)).toEqual(['', '', '#123456'])
  // Nothing may be left in the body once the colours have been compared.
  expect(document.body.childElementCount).toBe(0)
})
