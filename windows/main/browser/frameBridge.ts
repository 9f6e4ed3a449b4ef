import { isRecord } from '@/contract/kinds'
import { isListed, originOfFrame } from '@/app_shell/embedded/listed'
import { useListener } from '@/components/common/useListener'
import { answerChannel, type ChannelMessage } from './channelMessages'
import { answerRequest, type DataRequest } from './dataRequests'

/** Only a listed server's page is heard, in a frame that has not left the origin of its address. */
function isTrusted({ source, origin }: MessageEvent) {
  const frames = [...document.querySelectorAll('iframe')]
  const frame = frames.find(({ contentWindow }) => !!source && contentWindow === source)
  return !!frame && originOfFrame(frame) === origin && isListed(origin)
}

async function hear(message: MessageEvent<unknown>) {
  const { data, origin, source } = message
  if (!isRecord(data)) return
  const isRequest = data.type === 'REQUEST_DATA'
  if (!isTrusted(message)) {
    if (isRequest) console.warn('找不到请求数据的iframe')
    return
  }
  const reply = await (isRequest
    ? answerRequest(data as DataRequest)
    : answerChannel(data as ChannelMessage))
  // By now the frame may show another site.
  if (reply) (source as Window).postMessage(reply, origin)
}

/** Pages in frames have no calls of their own in a browser: they ask by messages. */
export const useFrameBridge = () => useListener(window, 'message', hear)
