import { BANNER_PICTURE, fetchPicture } from '@/app_shell/network/accountPictures'
import { log } from '@/app_shell/utils/log'

/** The picture that greets the user, if there is one. */
export const fetchBanner = () =>
  fetchPicture(BANNER_PICTURE).catch((error: Error) => {
    log(`no banner: ${error.message}`)
    return undefined
  })
