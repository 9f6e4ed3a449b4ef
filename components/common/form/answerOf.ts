import type { AccountResponse } from '@/contract/account'
import { logFailure } from '@/app_shell/utils/logFailure'

/**
 * Waits for the account service. That it cannot be reached is an answer too, with the sentence to show, and so is what
 * it does not say itself: a server that cannot read a request, or a proxy before it, sends no status.
 */
export async function answerOf<T>(reply: Promise<AccountResponse<T>>) {
  try {
    const { status, code = status, message = '', data } = await reply
    if (typeof status !== 'number') throw new Error('an answer without a status')
    return { isOk: status === 200, status, code, message, data }
  } catch (error) {
    logFailure('the account service did not answer', error)
    return { isOk: false, status: 0, code: 0, message: '连接服务器失败，请检查网络' }
  }
}
