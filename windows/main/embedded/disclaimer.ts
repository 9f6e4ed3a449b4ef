import { parseRecord } from '@/contract/parseRecord'
import { logFailure } from '@/app_shell/utils/logFailure'
import { untilLoaded } from '@/app_shell/utils/untilLoaded'
import { zuf } from '@/app_shell/zuf'

/** What stands above pages that others answer for, and whose pages do without it. */
export interface Disclaimer {
  domains: string[]
  tip: string
}

const loaded = untilLoaded(async (): Promise<Disclaimer> => {
  const reply = await zuf.api.user.getConfigInfo({
    configCode: 'NotShowDisclaimer',
    productCode: 'VAZE_VU',
  })
  const status = reply.code ?? reply.status
  if (status !== 200) throw new Error(`The account service answered ${status}`)
  const { domains = [], tip = '' } = parseRecord<Disclaimer>(reply.data)
  return { domains, tip }
})

/** Asked for once; without an answer no page gets one, and the next page asks again. */
export const readDisclaimer = () =>
  loaded().catch((error) => {
    logFailure('No disclaimer', error, 'warn')
    return undefined
  })
