// Reads the replies of the quote servers, so that the page's own thread need not.
import { type ParseRequest, readReply } from '../plugins/fin/replies'

addEventListener('message', ({ data }: MessageEvent<ParseRequest>) => postMessage(readReply(data)))
