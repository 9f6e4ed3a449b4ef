import { QUOTE } from '@/app_shell/functions/functionCodes'
import { openView } from '@/app_shell/jumps/jumps'
import type { Jump } from '@/app_shell/jumps/order'
import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import type { Wish } from './wish'

/** The first of several codes counts. */
const firstCode = (text: string) => text.split(',')[0]!.trim()

/** What the function, or the page that asks, says of the security to show. */
function wantedSecurity({ code, fn, target }: Wish) {
  if (code !== QUOTE) return undefined
  const { $hscode: key, $gilcode = fn?.functionParam } = target ?? {}
  return key || $gilcode ? { key, gilcode: firstCode($gilcode ?? '') } : undefined
}

export const namesSecurity = (wish: Wish) => wantedSecurity(wish) !== undefined

async function findSecurity(wish: Wish) {
  const { key, gilcode } = wantedSecurity(wish)!
  const { cache, plate } = zuf.api.fin
  const found = key
    ? await cache.getProdDetail(key)
    : (await plate.getSecurityByGilCode(gilcode))[0]
  const [code = '', market = ''] = (key ?? gilcode).split('.')
  const { prod_code = code, finance_mic = market, prod_name = '' } = found ?? {}
  return { security: { prod_code, finance_mic, prod_name, hq_type_code: '' } }
}

/** Opens no tab itself, so no other waits for it. */
export function showSecurity(wish: Wish, jump: Jump) {
  openView(QUOTE, findSecurity(wish), jump).catch((error) =>
    logFailure('A security could not be shown', error),
  )
}
