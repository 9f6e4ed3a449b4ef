/*
 * Checks which function codes `maySeeContent` lets through, with the rights written straight into
 * the shared `authorities` instead of coming from a sign-in.
 */
import { expect, test, vi } from 'vitest'
import type { FunctionData } from '@/contract/account'

vi.mock('@/app_shell/zuf', () => ({ zuf: {} }))
const { authorities } = await import('./authorities')
const { maySeeContent } = await import('./contentRights')

/**
 * Both are functions of the user, so 'unpaid' is refused for want of a right, while 'HQMK10000'
 * passes because it is not among them.
 */
const functionDatas = ['paid', 'unpaid'].map((functionCode) => ({ functionCode }) as FunctionData)

test.each([
  ['everything without a list', undefined, 'unpaid', true],
  ['everything with an empty one', [], 'unpaid', true],
  ['what is listed', ['paid'], 'paid', true],
  ['no other function of theirs', ['paid'], 'unpaid', false],
  ['the built-in home page', ['paid'], 'HQMK10000', true],
  ['pages named by their address', ['paid'], undefined, true],
])('users see %s', (_, functionCodes4ContentRights, code, isSeen) => {
  authorities.value = { menus: [], sceneMenus: [], functionDatas, functionCodes4ContentRights }
  expect(maySeeContent(code)).toBe(isSeen)
})
