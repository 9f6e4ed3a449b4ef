// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { closeDialog, openDialog, openDialogs } from './openDialog'

const { settings, showMessageBox } = vi.hoisted(() => ({
  settings: vi.fn(async () => ({ default: {} })),
  showMessageBox: vi.fn(),
}))
vi.mock('./registry', () => ({ dialogs: { settings } }))
vi.mock('@/components/common/dialogs/boxes', () => ({ showMessageBox }))

it('says so when the code of a dialog cannot be had, which may come the next time', async () => {
  // Rejects a single load; the default from the hoisted mock answers the next.
  settings.mockRejectedValueOnce(new Error('gone'))
  await expect(openDialog('settings', {})).rejects.toThrow('gone')
  expect(showMessageBox).toHaveBeenCalledExactlyOnceWith({
    message: '页面加载失败，请重新启动终端',
  })
  await openDialog('settings', {})
  // Still the message of the failed attempt, so the success added none.
  expect(showMessageBox).toHaveBeenCalledOnce()
  expect(openDialogs.has('settings')).toBe(true)
  // openDialogs belongs to the module and would keep the entry after this test.
  closeDialog('settings')
})
