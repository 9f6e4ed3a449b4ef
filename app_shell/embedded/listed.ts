import { zuf } from '../zuf'

/** Whether an origin is that of one of the server list's own web addresses. */
export const isListed = (origin: string) => zuf.api.webview.getListedOrigins().includes(origin)

/** The origin of the address that a frame was given, wherever its page has gone since. */
export const originOfFrame = ({ src }: HTMLIFrameElement) => (src ? new URL(src).origin : '')
