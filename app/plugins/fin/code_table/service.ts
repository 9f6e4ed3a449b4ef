import { type CodeTableLookups, SYNC_DONE, SYNC_FAILED } from '@/contract/services/codeTable'
import { logger } from '../../../runtime/logger'
import { askThread } from './askThread'
import { findMembers } from './members'
import { askSigned } from './signedQuestion'

async function fetchFiles(address: string, token: string) {
  const question = await askThread('nextRequest')
  void logger.info('开始获取码表数据')
  return askSigned(address, question, token)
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
  if (name === 'GetIndexConstituentStock') return findMembers(...(values as []))
  return askThread(name, ...(values as []))
}
