import { BANNER_PICTURE, fetchPicture } from '@/app_shell/network/accountPictures'
import { logFailure } from '@/app_shell/utils/logFailure'
import { within } from '@/app_shell/utils/timing'

/** Nobody waits longer for a greeting. */
const PATIENCE = 3_000

/** The picture that greets the user, if there is one. */
export function fetchBanner() {
  const picture = fetchPicture(BANNER_PICTURE).catch((error) => {
    logFailure('no banner', error, 'info')
    return undefined
  })
  return within(PATIENCE, picture)
}
