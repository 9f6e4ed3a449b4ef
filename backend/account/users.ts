import type { SessionUser } from '@/contract/account'

/** What the next accepted sign-in must lead to. */
export type FirstSteps = 'none' | 'changePassword' | 'completeInformation'

export interface User {
  /** What this account is there to show. */
  purpose: string
  userId: string
  mobile: string
  email: string
  userName: string
  password: string
  firstPassword: string
  firstSteps: FirstSteps
  /** Opens the web home page instead of the terminal's own; has the editors and the much searched functions. */
  hasWebHome: boolean
  /** Whether the user may see data: nearly every view is locked otherwise. */
  hasDataRights: boolean
  /** May see the bond valuations that are sold. */
  hasValuations: boolean
  /** The further information that the user may complete. */
  details: Record<string, string>
}

type UserRow = Pick<User, 'purpose' | 'userName'> & Partial<User>

/** The accounts begin anew with every start, so that each road can be shown again. Only passwords and contacts last. */
const rows: UserRow[] = [
  { purpose: 'all functions', userName: '周明远' },
  { purpose: 'home tab is a web page', userName: '林若溪', hasWebHome: true },
  { purpose: 'must change the password', userName: '陈嘉禾', firstSteps: 'changePassword' },
  { purpose: 'must complete the information', userName: '', firstSteps: 'completeInformation' },
  { purpose: 'no data rights', userName: '何思源', hasDataRights: false, hasValuations: false },
  { purpose: 'no rights to bond valuations', userName: '许安然', hasValuations: false },
]

export const createUsers = (): User[] =>
  rows.map((row, index) => {
    const password = 'Terminal-2026'
    return {
      userId: String(2_000_001 + index),
      mobile: `1380000000${index + 1}`,
      email: `user${index + 1}@devuzud.example`,
      password,
      firstPassword: password,
      firstSteps: 'none',
      hasWebHome: false,
      hasDataRights: true,
      hasValuations: true,
      details: { companyName: '德沃祖德资产管理有限公司', sex: '9', countryOrRegion: '310000' },
      ...row,
    }
  })

const customerManager = {
  managerName: '沈清扬',
  managerPhone: '021-55550123',
  managerEmail: 'service@devuzud.example',
  managerOrgName: '机构服务部',
}

export const describeUser = (user: User): SessionUser => ({
  userId: user.userId,
  loginName: user.mobile,
  userName: user.userName,
  mobile: user.mobile,
  email: user.email,
  customerManager,
  maskTips: '您暂无此功能的数据权限\n请联系您的客户经理开通',
})
