import { zuf } from '@/app_shell/zuf'
import { hqDataSignedGet } from '../http/client'
import { addressOf } from '../http/route'

const FUND_DATA = '/quotev2/quote_mbq/static_data_service'

export const excel = {
  /** The request is signed, so the installation says where it goes, and no caller. */
  async getFundExcelData() {
    const host = zuf.api.client.settings.fundDataHost
    const address = host ? host + FUND_DATA : addressOf(FUND_DATA, {})
    return hqDataSignedGet(address, {}, { fullUrl: true })
  },
}
