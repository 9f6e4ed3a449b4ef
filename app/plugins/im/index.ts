/*
 * Turns calls into topics on the bus; where hiding is asked for, that topic goes out before the
 * one for the screenshot.
 */
import type { ImPlugin } from '@/contract/services/plugins'
import { trigger } from '../../runtime/bus'

export const im: ImPlugin = {
  openShare: async (share) => trigger('im/openShare', share),
  pushMessageStatus: async (unread) => trigger('im/pushMessageStatus', unread),
  async openScreenshoter(hide) {
    if (hide) trigger('im/hideImWindow')
    trigger('im/openScreenshoter')
  },
  copy: async (type, data) => trigger('im/copy', { type, data }),
}
