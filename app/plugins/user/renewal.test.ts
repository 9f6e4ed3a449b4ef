import { setImmediate as nextTurn } from 'node:timers/promises'
import { beforeEach, expect, it, vi } from 'vitest'
import type { LoginResult } from '@/contract/account'
import { fromJsonText } from '@/contract/kinds'
import { adopt } from './heldSession'
import { user } from './index'

/** The requests that wait for the account service, by the refresh token that they have sent. */
const asked = vi.hoisted(() => [] as { token: string; answer(reply: object): void }[])
vi.mock('../../runtime/logger', () => ({ logger: { log: vi.fn() } }))
vi.mock('./accountService', async (original) => ({
  ...(await original<object>()),
  requireAddress: async () => undefined,
  post: (_: string, { refreshToken: token }: { refreshToken: string }) =>
    new Promise((answer) => asked.push({ token, answer })),
}))

const signIn = (name: string) =>
  adopt({
    access_token: `access ${name}`,
    refresh_token: `refresh ${name}`,
    userInfo: { userId: name },
  } as LoginResult)

const renewed = (name: string) => ({
  status: 200,
  data: { access_token: `new access ${name}`, refresh_token: `new refresh ${name}` },
})

const renew = async () => fromJsonText(await user.refreshToken())
/** Whatever is to be sent is sent by the next turn of the event loop. */
async function tokensSent() {
  await nextTurn()
  return asked.map(({ token }) => token)
}

beforeEach(() => {
  asked.length = 0
  signIn('A')
})

it('sends a token once for all who renew a sign-in together, and the next one after that', async () => {
  const together = [renew(), renew()]
  expect(await tokensSent()).toEqual(['refresh A'])
  // The same sign-in may be taken up anew meanwhile, as a page does after a reload.
  signIn('A')
  together.push(renew())
  expect(await tokensSent()).toEqual(['refresh A'])
  asked[0]!.answer(renewed('A'))
  const answer = { status: 200, accessToken: 'new access A' }
  expect(await Promise.all(together)).toEqual([answer, answer, answer])
  void renew()
  expect(await tokensSent()).toEqual(['refresh A', 'new refresh A'])
})

it('takes no answer about one sign-in for one about another', async () => {
  const first = renew()
  expect(await tokensSent()).toEqual(['refresh A'])
  signIn('B')
  const second = renew()
  expect(await tokensSent()).toEqual(['refresh A', 'refresh B'])
  asked[0]!.answer(renewed('A'))
  await first
  asked[1]!.answer({ status: 401 })
  expect(await second).toEqual({ status: 401, accessToken: 'access B' })
})
