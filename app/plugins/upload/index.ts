/*
 * Sends the application's log entries to a collection service once a site is known. logUpload
 * resets the logger, then registers a transport with the address, the token and a profile of this
 * machine. The transport calls back for the form of an entry and of a batch, and that is where the
 * token is brought up to date.
 */
import { networkInterfaces } from 'node:os'
import { addressIn } from '@/contract/servers'
import type { UploadPlugin } from '@/contract/services/plugins'
import { logger } from '../../runtime/logger'
import { storedServers } from '../../runtime/sites'
import { settings } from '../../settings'
import { applicationVersion } from '../../version'
import { authorization } from '../user/heldSession'
import { PRODUCT_CODE } from '../user/networkSettings'
import { platformCode } from '../user/platformType'
import { formatBody, formatEntry } from './format'

const systemNames: Partial<Record<NodeJS.Platform, string>> = { darwin: 'Mac', win32: 'Windows' }

/**
 * The first IPv4 address that is not a loopback one, found once when the module loads. It is
 * undefined without a network, and a later change of network is not noticed.
 */
const ipAddress = Object.values(networkInterfaces())
  .flat()
  .find((found) => found?.family === 'IPv4' && !found.internal)?.address

export const upload: UploadPlugin = {
  async logUpload({ siteName, proxyType }) {
    const account = addressIn(storedServers(), 'Login')
    // The account server from the stored list comes first; the address in the settings serves when
    // the list has none.
    const url = account ? `${account}/uploaderrorlogs` : settings().logUploadAddress
    // One transport at a time: a second sign-in replaces the first one's.
    await logger.config({ level: 'info' })
    // Without an address no new transport is added, though the logger has been configured by then.
    if (!url) return
    await logger.submitTo({
      url,
      headers: { Authorization: authorization() ?? '' },
      profileSet: {
        productCode: PRODUCT_CODE,
        platformType: platformCode(),
        version: applicationVersion,
        os: systemNames[process.platform] ?? '其他',
        ipAddress,
        netWorkType: siteName,
        ...(proxyType && { ifProxy: 1 }),
      },
      uploadFormat: formatEntry,
      bodyFormat(items, transport) {
        // The sign-in is renewed meanwhile. What is told after its end goes with the last token.
        const renewed = authorization()
        // Without a session the header is left alone. The new token is written into the transport
        // itself, so it is still there for later batches.
        if (renewed) transport.headers.Authorization = renewed
        return formatBody(items, transport)
      },
      level: 'warn',
      size: 30,
      timeSpan: 5_000,
    })
  },
}
