import { log } from '@/app_shell/utils/log'
import { failureText } from '@/app_shell/utils/failureText'
import { zuf } from '@/app_shell/zuf'
import { SYNC_DONE } from '@/contract/services/codeTable'
import { getServerAddress } from '../servers'

const HOUR = 3_600_000

let repetition: ReturnType<typeof setInterval> | undefined

/** Syncs with the address and the token of this moment. */
async function sync() {
  const { fileAddress, accessToken } = await getServerAddress()
  if (!fileAddress) throw new Error('The server list names no file service')
  const answer = await zuf.api.pluginFin.codeTableQueries.initMarket(fileAddress, accessToken)
  if (answer !== SYNC_DONE) throw new Error(answer)
}

/** Brings the code-table database up to date now, and every hour from now on. */
export function keepCodeTableFresh() {
  const repeat = () => sync().catch((error: unknown) => log(failureText(error), 'warn'))
  repetition ??= setInterval(() => void repeat(), HOUR)
  return sync()
}
