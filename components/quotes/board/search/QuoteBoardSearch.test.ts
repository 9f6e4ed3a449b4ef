// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import QuoteBoardSearch from './QuoteBoardSearch.vue'

/**
 * Entry 7 alone has the initials "zqyh", in second place, so finding it shows that every reading
 * counts.
 */
const productList = Array.from({ length: 12 }, (_, index) => ({
  prod_code: String(600_000 + index),
  prod_name: `银行${index}`,
  chilspelling: index === 7 ? ['cqyh', 'zqyh'] : ['yh'],
  index,
}))

// "银行1" matches entries 1, 10 and 11: down, up and up again ends at 1, as the choice stops at the
// start. Twenty steps down through twelve matches stop at 11.
it.each([
  ['zqyh', [], 7],
  ['银行1', ['ArrowDown', 'ArrowUp', 'ArrowUp'], 1],
  ['6000', Array<string>(20).fill('ArrowDown'), 11],
  ['none', [], undefined],
  ['', [], undefined],
])('after "%s" and %j, Enter chooses %s', async (text, keys, index) => {
  const box = mount(QuoteBoardSearch, { props: { productList } })
  const field = box.get('input')
  // The first text matches everything, so the second must replace those results.
  await field.setValue('600')
  await field.setValue(text)
  expect(field.element.value).toBe(text.toUpperCase())
  for (const key of [...keys, 'Enter']) await field.trigger('keydown', { key })
  expect(box.emitted('changeSelected')?.[0]?.[0]).toBe(index)
  if (index === undefined)
    expect([field.element.value, box.emitted('close')]).toEqual(['', undefined])
  else expect(box.get('[aria-selected=true]').text()).toContain(String(600_000 + index))
})
