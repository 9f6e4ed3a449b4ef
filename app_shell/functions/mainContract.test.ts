/*
 * Runs the contract lookup with a fake query, once answering and once failing, and counts how
 * often it is asked.
 */
import { expect, it, vi } from 'vitest'
import { f9EntryList } from './f9Entries'
import { mainContractOf } from './mainContract'

const entryOf = (code: string) => f9EntryList.find(({ functionCode }) => functionCode === code)!

it('shows the current main contract, asked for once', async () => {
  // Only the first "-" parts code from name, so the name keeps its own.
  const query = vi.fn(async () => 'IF2403.CFE-沪深300-2403')
  const withContract = mainContractOf(query)
  const futures = entryOf('MBQ1000870')
  await withContract(futures)
  expect(await withContract(futures)).toEqual({
    ...futures,
    gilcode: 'IF2403.CFE',
    label: '沪深300-2403 ',
  })
  expect(query.mock.calls).toEqual([['QHF9GZ']])
})

it('keeps the sample without an answer, and asks again the next time', async () => {
  const query = vi.fn(() => Promise.reject(new Error('offline')))
  const withContract = mainContractOf(query)
  const [futures, share] = [entryOf('MBQ1000860'), entryOf('MBQ1000200')]
  expect(await withContract(futures)).toBe(futures)
  expect(await withContract(futures)).toBe(futures)
  expect(await withContract(share)).toBe(share)
  // Both calls come from the futures entry, as a failure is not remembered; the share has no page
  // code and asks nothing.
  expect(query).toHaveBeenCalledTimes(2)
})
