/*
 * Checks the replies to data requests against a small fake runtime: the payload for each type, and
 * silence for paths that do not lead to an own function.
 */
import { expect, it, vi } from 'vitest'
import { answerRequest } from './dataRequests'

vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      user: { userInfo: async () => JSON.stringify({ access_token: 'own' }) },
      tool: {
        // Echoes its arguments, so the payload shows which time and token were used.
        getSignature: async (time: number, token: string) => `${time} by ${token}`,
        reveal: () => Promise.reject(new Error('refused')),
      },
    },
  }),
}))

// Without a timestamp the given token is passed over: the current time, in 13 digits, is signed
// with the user's own token.
it.each([
  ['SIGNATURE', { timestamp: 5, token: 'given' }, '5 by given'],
  ['SIGNATURE', { token: 'given' }, expect.stringMatching(/^\d{13} by own$/)],
  ['USER_INFO', null, { access_token: 'own' }],
  ['ZUFFUNC', { funcPath: 'api.tool.getSignature', funcParams: [1, 'a'] }, true],
  ['ZUFFUNC', { funcPath: 'api.tool.reveal' }, false],
])('answers %s with %j', async (type, params, payload) => {
  const reply = await answerRequest({ requestType: type, requestId: 7, params })
  expect(reply).toEqual({ type, requestId: 7, payload })
})

it.each([
  'api.tool.reveal.constructor',
  'api.toString',
  '__proto__.valueOf',
  'api.tool',
  'no.such',
])('calls nothing and stays silent for the path %s', async (funcPath) => {
  expect(await answerRequest({ requestType: 'ZUFFUNC', params: { funcPath } })).toBeUndefined()
})
