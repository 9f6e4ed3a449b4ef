import { BANNER_PICTURE, fetchPicture } from '@/app_shell/network/accountPictures'
import { log } from '@/app_shell/utils/log'
import { within } from '@/app_shell/utils/timing'

/** Nobody waits longer for a greeting. */
const PATIENCE = 3_000

/** The picture that greets the user, if there is one. */
export function fetchBanner() {
  const picture = fetchPicture(BANNER_PICTURE).catch((error: Error) => {
    log(`no banner: ${error.message}`)
    return undefined
  })
  return within(PATIENCE, picture)
}
