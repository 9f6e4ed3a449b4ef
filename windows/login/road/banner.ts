import { parseRecord } from '@/app_shell/storage/parseRecord'
import { openUserStorage } from '@/app_shell/storage/userStorage'
import { log } from '@/app_shell/utils/commonUtils'
import { zuf } from '@/app_shell/zuf'

const PICTURES = 'pictureInfo'
const BANNER = '1'

/** Pictures that this user has seen, by type. */
type SeenPictures = Record<string, { id: string; imgUrl: string }>

/** The picture that greets the user, if there is one. */
export const fetchBanner = () =>
  findPicture().catch((error: Error) => {
    log(`no banner: ${error.message}`)
    return undefined
  })

/** The service sends a picture only while this computer does not have it. */
async function findPicture(): Promise<string | undefined> {
  const userStorage = await openUserStorage()
  const seen = parseRecord<SeenPictures>(await userStorage?.get(PICTURES))[BANNER]
  const request = { picType: 1, picCode: seen?.id ?? '' }
  const { status, code = status, data } = await zuf.api.user.getPicture(request)
  const picture = code === 200 ? data?.[0] : undefined
  if (!picture?.picData) return picture && seen?.imgUrl

  const pictures: SeenPictures = { [BANNER]: { id: picture.picCode, imgUrl: picture.picData } }
  void userStorage?.set(PICTURES, JSON.stringify(pictures))
  return picture.picData
}
