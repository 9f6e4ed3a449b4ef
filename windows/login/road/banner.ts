import { parseRecord } from '@/app_shell/storage/parseRecord'
import { openUserStorage } from '@/app_shell/storage/userStorage'
import { zuf } from '@/app_shell/zuf'

const PICTURES = 'pictureInfo'
const BANNER = '1'

/** Pictures that this user has seen, by type. */
type SeenPictures = Record<string, { id: string; imgUrl: string }>

/** The picture that greets the user. The service sends it only while this computer does not have it. */
export async function fetchBanner(): Promise<string | undefined> {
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
