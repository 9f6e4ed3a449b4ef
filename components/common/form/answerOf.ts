import type { AccountResponse } from '@/contract/account'
import { logFailure } from '@/app_shell/utils/logFailure'

function failed(what: string, reason: unknown, message: string) {
  logFailure(what, reason)
  return { isOk: false, status: 0, code: 0, message, data: undefined }
}

/** What a server says that cannot be made sense of. */
export const unreadable = (what: string, said: unknown) =>
  failed(what, said, '服务器无法处理请求，请联系客服')

/**
 * Waits for the account service. That it cannot be reached is an answer too, with the sentence to show, and so is what
 * it does not say itself: a server that cannot read a request, or a proxy before it, sends no status.
 */
export async function answerOf<T>(reply: Promise<AccountResponse<T>>) {
  try {
    const { data, ...said } = await reply
    const { status, code = status, message = '' } = said
    return typeof status === 'number'
      ? { isOk: status === 200, status, code, message, data }
      : unreadable('the account service gave no status', said)
  } catch (error) {
    return failed('the account service did not answer', error, '连接服务器失败，请检查网络')
  }
}
