import { isWeb } from '../flags'
import { useCommonStore } from '../store/common'
import { untilLoaded } from '../utils/untilLoaded'

/** Without a server, or after an update of the files under a running terminal, which looks for code of its own version. */
export const CODE_IS_MISSING = '页面加载失败，请重新启动终端'

/**
 * Nothing is asked of a server that is away: Firefox asks once for a module, the build's code once for a style sheet,
 * and either would be missing for good.
 */
async function requireServer() {
  if (!isWeb || useCommonStore().networkStatus === 'ONLINE') return
  const { ok, status } = await fetch('/', { method: 'HEAD', cache: 'no-store' })
  if (!ok) throw new Error(`The server answers ${status}`)
}

/** Code that is loaded on first use, and from then on needs no server. What has failed is tried again with the next use. */
export const lateCode = <Code>(load: () => Promise<Code>) =>
  untilLoaded(() => requireServer().then(load))
