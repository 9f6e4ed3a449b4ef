import { regEmail, regPhone } from '@/app_shell/utils/validators'

/** What may be wrong with a value, and the sentence that says so. */
export type Fault<Context = unknown> = [
  isFaulty: (value: string, context: Context) => boolean,
  message: string,
]

export const isEmpty = (value: string) => value === ''

export const unless =
  (test: (value: string) => boolean) =>
  (value: string): boolean =>
    !test(value)

/** The sentence of the first fault that a value has; "" for a good one. */
export function findFault<Context>(
  faults: readonly Fault<Context>[],
  value: string,
  context: Context,
): string {
  return faults.find(([isFaulty]) => isFaulty(value, context))?.[1] ?? ''
}

const hasAt = (value: string) => value.includes('@')

/** Where a code or a link can be sent to. */
export const receiverFaults = {
  email: [
    [isEmpty, '请输入邮箱'],
    [unless(regEmail), '请输入正确的邮箱'],
  ],
  mobile: [
    [isEmpty, '请输入手机号'],
    [unless(regPhone), '请输入正确的手机号'],
  ],
  either: [
    [isEmpty, '请输入手机号/注册邮箱'],
    [(value) => !hasAt(value) && !regPhone(value), '请输入正确的手机号'],
    [(value) => hasAt(value) && !regEmail(value), '请输入正确的邮箱'],
  ],
} satisfies Record<string, Fault[]>

/** How the account service is told where to send: `checkWay` "0" by mail, "1" by SMS. */
export const receiverFields = (receiver: string) =>
  hasAt(receiver) ? { checkWay: '0', email: receiver } : { checkWay: '1', mobile: receiver }
