/*
 * Sends the usage analytics for an accepted sign-in: it sets the collector's address, gathers a
 * profile from the session user and the behaviour service, and reports first the user and then the
 * login event. The steps run in sequence because track sends nothing until login has stored the
 * user's id.
 */
import type { SessionUser } from '@/contract/account'
import { addressIn } from '@/contract/servers'
import { useRootStore } from '@/app_shell/store/root'
import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import type { AcceptedSignIn } from '../signIn/signIn'
import { describeProfile, loginAnalytics, type AnalyticsProfile } from './loginAnalytics'

const behaviourFields = [
  'conTypeName',
  'custCity',
  'custIndustry',
  'custProvince',
  'latestStartTime',
]

async function buildProfile(user: SessionUser): Promise<AnalyticsProfile> {
  const behaviour = (await zuf.api.user.getUserBehaviorInfo()) ?? {}
  const managerOrgName = user.customerManager?.managerOrgName
  // Behaviour fields the service lacks become empty strings, whereas an empty manager organisation
  // is left out altogether.
  return {
    id: String(user.userId),
    ...user,
    ...Object.fromEntries(behaviourFields.map((field) => [field, behaviour[field] ?? ''])),
    ...(managerOrgName && { managerOrgName }),
  }
}

/** Counts a sign-in. Nothing waits for it, and nothing fails with it. */
export async function reportSignIn({ result, isByCode }: AcceptedSignIn) {
  try {
    loginAnalytics.init({ server_url: addressIn(useRootStore().serverList, 'Behavior') })
    const profile = await buildProfile(result.userInfo)
    await loginAnalytics.login(profile)
    // describeProfile is spread last so that its placeholder for missing data replaces an empty
    // name or department.
    await loginAnalytics.track({
      eventName: 'terminal_login',
      login_type: isByCode ? '验证码' : '账号',
      login_auto_update: false,
      ...profile,
      ...describeProfile(profile),
    })
  } catch (error) {
    logFailure('the sign-in was not counted', error, 'warn')
  }
}
