import { zuf } from '@/app_shell/zuf'
import type { IconName } from '@/components/common/icons/symbols'

/** The account service names the pictures of its menus. */
const symbols: Partial<Record<string, IconName>> = {
  hangqing: 'quotes',
  zonghe: 'screens',
  zhaiquan: 'bond',
  waihui: 'currency',
  fenxi: 'analysis',
  gongju: 'tools',
}

export const symbolOf = (menuImage = ''): IconName => symbols[menuImage] ?? 'list'

/** A picture of its own has an address whose query begins with its file name: "…?filename=chart.png". */
const ownPicture = /^https?:[^?]*\?[^=&]*name=([^=]*)/i

export const isOwnPicture = (menuImage = '') => ownPicture.test(menuImage)

/** Kept on this computer after its first use, unless its name could lead out of the folder for pictures. */
export async function pictureAddress(address: string) {
  const name = ownPicture.exec(address)?.[1] ?? ''
  const isFileName = !/^\.{0,2}$|[/\\]/.test(name)
  return isFileName ? zuf.api.tool.getSaveIcon(address, name) : address
}
