/*
 * Describes, as data, the forms in which users change their mobile number or email address. Two
 * helpers build the input rows with the faults to look for, and contacts combines them with a
 * title, a warning and the name of the call for each kind.
 */
import { regEmail, regPhone } from '@/app_shell/utils/validators'
import { isEmpty, unless } from '@/components/common/form/faults'
import type { Row } from '@/components/common/form/useFormRows'

export type ContactKind = 'mobile' | 'email'

type ContactRow = Row<'contact' | 'checkCode' | 'password'>

/**
 * The check for an empty field is listed before the one for the format. isValid accepts good text
 * while a fault describes bad text, hence unless.
 */
const contactRow = (label: string, isValid: (text: string) => boolean): ContactRow => ({
  key: 'contact',
  label,
  placeholder: `请输入${label}`,
  faults: [
    [isEmpty, '请输入手机号/注册邮箱'],
    [unless(isValid), '请输入正确的手机号/邮箱'],
  ],
})

/**
 * Just the password row is secret; the check code stays readable.
 */
const neededRow = (key: ContactRow['key'], label: string): ContactRow => ({
  key,
  label,
  placeholder: `请输入${label}`,
  secret: key === 'password',
  faults: [[isEmpty, `请输入${label}`]],
})

/** What it takes to change each way of reaching the user. The new contact is the first row. */
export const contacts = {
  mobile: {
    title: '更换手机',
    tip: '更换手机后，下次登录可使用新手机号登录，旧手机号不可登录。确定更换吗？',
    rows: [contactRow('新手机号码', regPhone), neededRow('checkCode', '验证码')],
    call: 'modifyMobile',
  },
  email: {
    title: '更换邮箱',
    tip: '更换邮箱后，下次登录可使用新邮箱登录，旧邮箱不可登录。确定更换吗？',
    rows: [
      contactRow('新邮箱', regEmail),
      neededRow('checkCode', '验证码'),
      neededRow('password', '密码'),
    ],
    call: 'modifyEmail',
  },
} as const
