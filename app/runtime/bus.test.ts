/*
 * Checks on the shared bus which topics keep data that was triggered before a handler was bound.
 */
import { expect, it, vi } from 'vitest'
import { bind, trigger, unBind } from './bus'

it('keeps a request to a window until its page listens, and no other topic', async () => {
  const heard: unknown[] = []
  const hear = (data: unknown) => void heard.push(data)
  trigger('im/pushMessageStatus', true)
  trigger('page-with-tabs/add', { url: 'first' })
  bind('im/pushMessageStatus', hear)
  const slot = bind('page-with-tabs/add', hear)
  // Both topics fill the same list, so a kept `true` would break this comparison.
  await vi.waitFor(() => expect(heard).toEqual([{ url: 'first' }]))

  // With its only slot emptied, the topic has no listener again.
  unBind('page-with-tabs/add', slot)
  trigger('page-with-tabs/add', { url: 'second' })
  bind('page-with-tabs/add', hear)
  await vi.waitFor(() => expect(heard).toEqual([{ url: 'first' }, { url: 'second' }]))
})
