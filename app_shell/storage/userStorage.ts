import type { SessionUser } from '@/contract/account'
import { zuf } from '../zuf'

/** Nobody before a sign-in. */
export const getSignedInUser = () =>
  new Promise<SessionUser | null>((resolve, reject) => {
    zuf.api.session.getUser(resolve).catch(reject)
  })

/** The store of the signed-in user, where there is one. */
export async function openUserStorage() {
  const user = await getSignedInUser()
  return user && zuf.api.fs.createStorageTo(String(user.userId))
}
