/*
 * Describes the three fields of a password change as data, which `useFormRows` turns into values
 * and checks. Order matters twice: checking all rows stops at the first faulty one, and each row
 * shows only its first fault. The account's name comes from a function, so it is read at each
 * check.
 */
import { regPassword } from '@/app_shell/utils/validators'
import { isEmpty, unless } from './faults'
import type { Row } from './useFormRows'

export type PasswordKey = 'password' | 'newPassword' | 'confirmPassword'

/** What a change of the password asks for. The new one must not be the name of the account either. */
export const passwordRows = (loginName: () => string, old = '初始密码'): Row<PasswordKey>[] => [
  {
    key: 'password',
    label: old,
    placeholder: `请输入${old}`,
    secret: true,
    faults: [[isEmpty, '原始密码不能为空']],
  },
  {
    key: 'newPassword',
    label: '新密码',
    placeholder: '请输入10-18位密码',
    secret: true,
    faults: [
      [isEmpty, '新密码不能为空'],
      [({ length }) => length < 10 || length > 18, '密码长度需10-18位'],
      [unless(regPassword), '大写字母、小写字母、数字和特殊符号至少包含3种'],
      [(value) => value === loginName(), '新密码不允许与用户账号相同'],
      [(value, { password }) => value === password, '新密码不允许与旧密码相同'],
    ],
  },
  {
    key: 'confirmPassword',
    label: '确认密码',
    placeholder: '请确认新密码',
    secret: true,
    faults: [
      [isEmpty, '确认密码不能为空'],
      [(value, { newPassword }) => value !== newPassword, '两次密码不一致'],
    ],
  },
]

/**
 * Nothing checks these sentences against the faults above, so a changed rule has to be changed
 * here too.
 */
export const passwordNotes = [
  '密码至少包含大写字母、小写字母、数字、特殊字符任意三种',
  '新密码不允许与原密码相同',
  '新密码不允许与用户账号相同',
]
