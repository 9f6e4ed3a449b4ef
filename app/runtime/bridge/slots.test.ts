/*
 * Checks the slot rules with a scheduler that merely collects tasks, so the test itself decides
 * when handlers run.
 */
import { expect, it } from 'vitest'
import { createSlots } from './slots'

it('numbers the slots of a topic for good and calls them in order, later', () => {
  const tasks: (() => void)[] = []
  const slots = createSlots((task) => tasks.push(task))
  const heard: string[] = []
  const first = (data: unknown) => heard.push(`first ${data}`)
  const second = (data: unknown) => heard.push(`second ${data}`)

  expect([slots.bind('topic', first), slots.bind('topic', second)]).toEqual([0, 1])
  // Handlers are picked now, one task each, so emptying slot 0 afterwards does not stop `first 1`.
  slots.trigger('topic', 1)
  // The call is on its way already.
  slots.unBind('topic', 0)
  expect(heard).toEqual([])
  tasks.splice(0).forEach((task) => task())
  expect(heard).toEqual(['first 1', 'second 1'])

  // The emptied slot 0 is not used again; slots 1 and 2 now both hold `second`, which therefore
  // hears one trigger twice.
  expect(slots.bind('topic', second)).toBe(2)
  slots.trigger('topic', 2)
  slots.trigger('nobody listens', 2)
  slots.unBind('nobody listens', 5)
  tasks.splice(0).forEach((task) => task())
  expect(heard.slice(2)).toEqual(['second 2', 'second 2'])
})
