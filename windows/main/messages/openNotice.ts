import type { MessageNotice } from '@/contract/topics'
import { zuf } from '@/app_shell/zuf'

/** Shows the page of a notice in the detached window. */
export const openNotice = (newsLink: string, { id, title }: MessageNotice) =>
  void zuf.api.platform.openPage({
    url: `${newsLink}/newsentity?id=${encodeURIComponent(id)}&thememType=white`,
    title,
    needSetColor: false,
    isOpen: true,
  })
