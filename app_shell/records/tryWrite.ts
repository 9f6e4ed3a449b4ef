import { failureText } from '../utils/failureText'
import { log } from '../utils/log'

/** What a write answers, or false when it failed: the screen tells the user, the log tells why. */
export async function tryWrite<Answer>(write: () => Promise<Answer>): Promise<Answer | false> {
  try {
    return await write()
  } catch (error) {
    log(`A user record was not written: ${failureText(error)}`, 'error')
    return false
  }
}
