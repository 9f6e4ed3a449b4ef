/*
 * Checks that stored tabs come before those already added, and that the joined list is written
 * back.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'

const storage = { get: () => [{ id: 1 }], set: vi.fn() }
vi.mock('@/app_shell/storage/pageStorage', () => ({ storage }))
/**
 * Imported only now, because the mock's factory reads `storage` when it runs.
 */
const { useQuotesStore } = await import('@/app_shell/store/quotes')
const { useBoardTabs } = await import('./useBoardTabs')

it('stores a tab that another view has added before the first opening', () => {
  setActivePinia(createPinia())
  useQuotesStore().addQuoteBoardTab({ id: 2 })
  useBoardTabs()
  expect(storage.set).toHaveBeenLastCalledWith('quote.board.tabs', [{ id: 1 }, { id: 2 }])
})
