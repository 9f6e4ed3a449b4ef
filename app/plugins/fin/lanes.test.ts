/*
 * Sends four calls through two lanes and holds each open until the test ends it by hand.
 */
import { expect, test } from 'vitest'
import { inLanes } from './lanes'

test('no more run at once than there are lanes, in their order, and one that fails makes room too', async () => {
  const begun: number[] = []
  const ends: ((failure?: Error) => void)[] = []
  const run = inLanes(2, (name: number) => {
    begun.push(name)
    return new Promise<number>((resolve, reject) =>
      ends.push((failure) => (failure ? reject(failure) : resolve(name))),
    )
  })
  // A timer fires only after the pending promise callbacks, so the next call has begun by then.
  const settled = () => new Promise((resolve) => setTimeout(resolve))
  const answers = Promise.allSettled([1, 2, 3, 4].map((name) => run(name)))
  await settled()
  expect(begun).toEqual([1, 2])

  ends[1]!(new Error('no answer'))
  await settled()
  expect(begun).toEqual([1, 2, 3])

  ends[0]!()
  ends[2]!()
  await settled()
  // This entry exists only once the fourth call has begun, hence the wait before it.
  ends[3]!()
  expect((await answers).map(({ status }) => status)).toEqual([
    'fulfilled',
    'rejected',
    'fulfilled',
    'fulfilled',
  ])
})
