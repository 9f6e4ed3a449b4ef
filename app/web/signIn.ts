import type { UserService } from '@/contract/services/user'
import { user as account } from '../plugins/user'
import { accessToken, resultText } from '../plugins/user/heldSession'
import { storage } from '../runtime/storage'

/** Where the page keeps its sign-in over a reload. */
const RESULT = 'USER_INFO_WEB'
const TOKENS = ['appToken', 'appTokenAi']

async function store(result: string, token: string) {
  await Promise.all([storage.set(RESULT, result), ...TOKENS.map((key) => storage.set(key, token))])
}

export const forgetStoredSignIn = () => store('', '')

export const user: UserService = {
  ...account,
  /** The stored tokens follow: a reload would otherwise come with ones that are used up. */
  async refreshToken() {
    const answer = await account.refreshToken()
    const [result, token] = [resultText(), accessToken()]
    if (result && token && (await storage.get(RESULT))) await store(result, token)
    return answer
  },
}
