import { QUOTE } from '@/app_shell/functions/functionCodes'
import { openView } from '@/app_shell/jumps/jumps'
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

/** The quote view is asked for once its security is the current one. */
export async function showSecurity(wish: Wish) {
  const { key, gilcode } = wantedSecurity(wish)!
  const { cache, plate } = zuf.api.fin
  const found = key
    ? await cache.getProdDetail(key)
    : (await plate.getSecurityByGilCode(gilcode))[0]
  const [prod_code = '', finance_mic = ''] = (key ?? gilcode).split('.')
  const security = found ?? { prod_code, finance_mic, prod_name: '' }
  await openView(QUOTE, {
    security: {
      prod_code: security.prod_code,
      finance_mic: security.finance_mic,
      prod_name: security.prod_name,
      hq_type_code: '',
    },
  })
}
