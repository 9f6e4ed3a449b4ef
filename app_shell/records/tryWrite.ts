import { logFailure } from '../utils/logFailure'

/** What a write answers, or false when it failed: the screen tells the user, the log tells why. */
export async function tryWrite<Answer>(write: () => Promise<Answer>): Promise<Answer | false> {
  try {
    return await write()
  } catch (error) {
    logFailure('A user record was not written', error)
    return false
  }
}
