/*
 * Checks that the answer comes at once while nothing is awaited, and otherwise only after
 * isAwaited has turned false.
 */
import { expect, it } from 'vitest'
import { effectScope, nextTick, reactive, shallowRef } from 'vue'
import { useEnteredSecurity } from './enteredSecurity'

const [one, other] = [{}, {}]

it.each([
  ['there is another one', one, other, true],
  ['nothing was found', one, one, false],
  ['nothing was found, and none was there before', undefined, undefined, true],
])('answers once the search is over: %s', async (_how, before, after, expected) => {
  const field = reactive({ isAwaited: false })
  const security = shallowRef<object | undefined>(before)
  // The scope owns the watcher, as no component is there to do so.
  const entered = effectScope().run(() =>
    useEnteredSecurity(
      () => field,
      () => security.value,
    ),
  )!
  expect(await entered()).toBe(true)
  field.isAwaited = true
  // The watcher is not synchronous: without this tick it would miss the change to true, and the
  // promise would never resolve.
  await nextTick()
  let answer: boolean | undefined
  const answered = entered().then((is) => (answer = is))
  await nextTick()
  expect(answer).toBeUndefined()
  security.value = after
  field.isAwaited = false
  expect(await answered).toBe(expected)
})
