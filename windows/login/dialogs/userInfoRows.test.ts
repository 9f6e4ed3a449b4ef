/*
 * Checks the user name's rule through the form itself: blanks alone count as empty, a blank inside
 * is accepted.
 */
import { expect, it } from 'vitest'
import { useFormRows } from '@/components/common/form/useFormRows'
import { userInfoRows } from './userInfoRows'

it.each([
  ['   ', '姓名不能为空'],
  ['王 五', ''],
])('a user called "%s": %s', (userName, message) => {
  const { values, errors, checkAll } = useFormRows(userInfoRows)
  values.userName = userName
  checkAll()
  expect(errors.userName).toBe(message)
})
