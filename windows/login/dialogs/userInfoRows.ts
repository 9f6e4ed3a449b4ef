/*
 * Describes the user data form as a list of rows, with the choices for sex and market beside it.
 * Each key names both a form value and a field of the account service, because useUserInfo reads
 * the service's answer and submits the values under the same keys. A row's initial value also
 * marks a field as untouched: loaded data replaces a value only while it still equals the initial
 * one, or an empty string where none is given.
 */
import { regEmail, regPhone, regTelephone } from '@/app_shell/utils/validators'
import { isEmpty, unless } from '@/components/common/form/faults'
import type { Row } from '@/components/common/form/useFormRows'

/** China offers its regions; for every other country the country itself is enough. */
export const CHINA = '156'
/**
 * Only with this code does the submit add the market's name that the user typed in.
 */
export const OTHER_MARKET = '99'

/**
 * Renaming a key here changes what is read from and sent to the service, not just the form.
 */
type TextKey =
  | 'companyName'
  | 'loginName'
  | 'userName'
  | 'mobile'
  | 'checkCode'
  | 'email'
  | 'department'
  | 'position'
  | 'telephone'
  | 'addrInfo'
type ChoiceKey = 'sex' | 'mainFocusMarketType' | 'countryOrRegion'
export type UserInfoKey = TextKey | ChoiceKey

/** What the account service wants to know of a new user, in the order of the form. */
export const userInfoRows: Row<UserInfoKey>[] = [
  { key: 'companyName', label: '公司名称', readonly: true },
  { key: 'loginName', label: '账号', readonly: true },
  {
    key: 'userName',
    label: '姓名',
    placeholder: '请输入姓名',
    required: true,
    faults: [[isEmpty, '姓名不能为空']],
  },
  { key: 'sex', label: '性别', initial: '9' },
  {
    key: 'mobile',
    code: true,
    label: '手机号码',
    placeholder: '请输入手机号码',
    required: true,
    faults: [
      [isEmpty, '手机号码不能为空'],
      [unless(regPhone), '手机号码格式错误'],
    ],
  },
  {
    key: 'checkCode',
    code: true,
    label: '验证码',
    placeholder: '请输入验证码',
    required: true,
    faults: [[isEmpty, '验证码不能为空']],
  },
  {
    key: 'email',
    code: true,
    label: '电子邮箱',
    placeholder: '请输入电子邮箱，邮箱确认后不可修改',
    required: true,
    faults: [
      [isEmpty, '电子邮箱不能为空'],
      [unless(regEmail), '电子邮箱格式错误'],
    ],
  },
  { key: 'mainFocusMarketType', label: '关注市场', placeholder: '请选择关注市场' },
  { key: 'department', label: '部门', placeholder: '请输入您所在的部门' },
  { key: 'position', label: '职位', placeholder: '请输入您的职位' },
  {
    key: 'telephone',
    code: true,
    label: '固定电话',
    placeholder: '请输入固定电话号码',
    faults: [[unless(regTelephone), '固定电话格式错误']],
  },
  { key: 'countryOrRegion', label: '所在地区', placeholder: '请选择国家', initial: CHINA },
  { key: 'addrInfo', label: '办公地址', placeholder: '请输入您的办公地址' },
]

interface Choice {
  value: string
  label: string
}

/**
 * The first value is the initial one of the row 'sex', so the two have to change together.
 */
export const sexes: Choice[] = [
  { value: '9', label: '保密' },
  { value: '1', label: '男' },
  { value: '2', label: '女' },
]

/**
 * The row for the market has no initial value, so none of these is chosen beforehand.
 */
export const markets: Choice[] = [
  { value: '01', label: '外汇市场' },
  { value: '02', label: '固定收益' },
  { value: '03', label: '货币市场' },
  { value: '04', label: '大宗商品' },
  { value: '05', label: '证券市场' },
  { value: OTHER_MARKET, label: '其他' },
]
