import type { GuestReport } from '../runtime/bridge/guestProtocol'

/** The event by which the script in a frame tells the page around it, at the frame's element. */
export const FRAME_NEWS = 'zuf-frame-news'

export type FrameNews = CustomEvent<GuestReport>
