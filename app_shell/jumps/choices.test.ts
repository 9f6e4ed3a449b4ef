/*
 * Runs `createChoices` on a fake clock and checks when `arrived` answers, and with what. Each case
 * follows promises that end at a known time, then moves the clock to just before that time and
 * just onto it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createChoices } from './choices'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

const after = (time: number, end: boolean) =>
  new Promise<boolean>((resolve) => setTimeout(resolve, time, end))

it.each([
  ['nothing was chosen', [], 0, true],
  ['nothing is found', [() => after(20, false)], 20, false],
  ['one of two comes', [() => after(30, true), () => after(20, false)], 30, true],
  ['a look-up fails', [() => after(20, true).then(() => Promise.reject(new Error()))], 20, false],
])('waits for all that was chosen: %s', async (_how, choose, time, expected) => {
  const choices = createChoices()
  for (const begin of choose) choices.follow(begin())
  let answer: boolean | undefined
  void choices.arrived().then((hasCome) => (answer = hasCome))
  // With a time of 0 there is no moment before the end: `arrived` finds nothing to wait for and
  // answers true.
  if (time) {
    await vi.advanceTimersByTimeAsync(time - 1)
    expect([answer, choices.areComing()]).toEqual([undefined, true])
  }
  await vi.advanceTimersByTimeAsync(1)
  expect([answer, choices.areComing()]).toEqual([expected, false])
})

it('waits for what a choice leads to', async () => {
  const choices = createChoices()
  choices.follow(
    after(20, false).then((end) => {
      // Followed before the first choice has ended, so `last` is not empty in between: the loop in
      // `arrived` gets false at 20 ms, goes round again and gets true at 40 ms.
      choices.follow(after(20, true))
      return end
    }),
  )
  const arrived = choices.arrived()
  await vi.advanceTimersByTimeAsync(40)
  expect(await arrived).toBe(true)
})
