import { type CodeTableLookups, SYNC_DONE, SYNC_FAILED } from '@/contract/services/codeTable'
import { logger } from '../../../runtime/logger'
import { prepareRequest, send } from '../../../runtime/net/request'
import { getSignature } from '../../user/encryption'
import { askThread } from './askThread'

/** All tables take their time on a slow line. */
const TIMEOUT = 60_000

async function fetchFiles(address: string, token: string) {
  const query = encodeURIComponent(JSON.stringify(await askThread('nextRequest')))
  void logger.info('开始获取码表数据')
  const time = Date.now()
  const headers = {
    Signature: getSignature(time, token),
    'Content-Type': 'application/x-www-form-urlencoded;charset=utf-8',
    Timestamp: String(time),
    Authorization: `Bearer ${token}`,
  }
  const request = prepareRequest(`${address}?${query}`, {
    method: 'POST',
    headers,
    timeout: TIMEOUT,
  })
  return (await send(request)).body
}

async function sync(fileAddress: string, token: string) {
  const address = `${fileAddress}/file/get`
  try {
    await askThread('storeReply', await fetchFiles(address, token))
    return SYNC_DONE
  } catch (error) {
    void logger.error(`接口：${address}，接口报错信息：${(error as Error).message}`)
    return SYNC_FAILED
  }
}

/** The end of the last sync that was asked for: the next one begins with the dates that it has stored. */
let lastSync: Promise<unknown> = Promise.resolve()

function afterLastSync(next: () => Promise<string>) {
  const answer = lastSync.then(next)
  lastSync = answer.catch(() => undefined)
  return answer
}

export const getCodeTable = (fileAddress: string, token: string) =>
  afterLastSync(() => sync(fileAddress, token))

export const initMarket = (fileAddress: string, token: string) =>
  afterLastSync(async () => {
    await askThread('connectDataBase')
    return sync(fileAddress, token)
  })

/** An empty database waits for its first rows; a filled one answers with what it has. */
export async function lookUp(name: keyof CodeTableLookups, values: unknown[]) {
  if (!(await askThread('isFilled'))) await lastSync
  return askThread(name, ...(values as []))
}
