import { pathOf, type OfferedFile } from '../files/catalog'
import { escape } from './frame'

/** A button that hands a file to the terminal's download manager. With fields it is asked for by POST. */
export function fileOffer(file: OfferedFile, postData?: object) {
  const more = JSON.stringify(postData ? { method: 'POST', postData } : {})
  const offer = `zuf.api.net.download({ url: location.origin + '${pathOf(file)}', ...${more} })`
  return `<button onclick="${escape(offer)}">${file.name}</button>`
}
