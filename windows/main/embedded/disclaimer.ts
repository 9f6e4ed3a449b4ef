import { parseRecord } from '@/app_shell/storage/parseRecord'
import { log } from '@/app_shell/utils/commonUtils'
import { zuf } from '@/app_shell/zuf'

/** What stands above pages that others answer for, and whose pages do without it. */
export interface Disclaimer {
  domains: string[]
  tip: string
}

let loading: Promise<Disclaimer | undefined> | undefined

async function load(): Promise<Disclaimer | undefined> {
  const reply = await zuf.api.user.getConfigInfo({
    configCode: 'NotShowDisclaimer',
    productCode: 'VAZE_VU',
  })
  if ((reply.code ?? reply.status) !== 200) return undefined
  const { domains = [], tip = '' } = parseRecord<Disclaimer>(reply.data)
  return { domains, tip }
}

/** Asked for once; without an answer no page gets one, and the next page asks again. */
export const readDisclaimer = () =>
  (loading ??= load().catch((error: Error) => {
    loading = undefined
    log(`No disclaimer: ${error.message}`, 'warn')
    return undefined
  }))
