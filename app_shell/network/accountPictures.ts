import { parseRecord } from '@/contract/parseRecord'
import { openUserStorage } from '../storage/userStorage'
import { zuf } from '../zuf'

const STORED_AS = 'pictureInfo'

/** Pictures that the account service chose for this user, by type. */
type StoredPictures = Record<string, { id: string; imgUrl: string }>

/** What greets the user after a sign-in, and what is shown when the terminal is left. */
export const BANNER_PICTURE = 1
export const EXIT_PICTURE = 2

/** The service sends a picture only while this computer does not have it. */
export async function fetchPicture(picType: number): Promise<string | undefined> {
  const userStorage = await openUserStorage()
  const known = parseRecord<StoredPictures>(await userStorage?.get(STORED_AS))[picType]
  const reply = await zuf.api.user.getPicture({ picType, picCode: known?.id ?? '' })
  const picture = (reply.code ?? reply.status) === 200 ? reply.data?.[0] : undefined
  if (!picture?.picData) return picture && known?.imgUrl

  const { picCode: id, picData: imgUrl } = picture
  void userStorage?.merge(STORED_AS, JSON.stringify({ [picType]: { id, imgUrl } }))
  return imgUrl
}
