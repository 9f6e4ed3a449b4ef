import type { PageServices } from '@/contract/services'
import type { PageNet } from '@/contract/services/net'
import type { NativeActionRequest, PagePlatform } from '@/contract/services/platform'
import type { TopicName } from '@/contract/topics'
import { uuid } from '@/contract/uuid'
import type { Zuf } from '@/contract/zuf'
import { answerOwnUpdates } from './ownUpdates'
import type { Caller } from './services'

type Bus = Pick<PageServices['platform'], 'subscribe' | 'publish'>
type Requests = Pick<PagePlatform, 'nativeActions' | 'handleNativeActions'>

const answerTopic = (topic: string, id: string) => `${topic}-${id}` as TopicName

/** Questions over the bus: the answer comes on the topic followed by "-" and the question's own id. */
const createRequests = (bus: Bus, windowId: number): Requests => ({
  nativeActions(topic, target, params, callback) {
    const request: NativeActionRequest = { target, params, uuid: uuid(), windowId }
    // Messages keep their order, so the subscription stands before the question arrives.
    void bus.subscribe(answerTopic(topic, request.uuid), callback as never)
    void bus.publish(topic as TopicName, request as never)
  },
  handleNativeActions(topic, handler) {
    const answer = async (request: NativeActionRequest) =>
      bus.publish(answerTopic(topic, request.uuid), (await handler(request)) as never)
    void bus.subscribe(topic as TopicName, answer as never)
  },
})

/** Replaces the members that need to know the page they are called from. */
export function addPageMembers({ id, api }: Zuf, caller: Caller) {
  const { platform } = api

  const members: PagePlatform & Partial<PageServices['platform']> = {
    ...createRequests(platform, id),
    uuid,
    executeFunctionByCode: (functionCode, param) =>
      void platform.publish('webviewOpenPage', { functionCode, param }),
    setZoomFactor: (factor) => caller.call('page.setZoomFactor', [factor]) as Promise<void>,
  }
  Object.assign(platform, members)

  const downloads: PageNet = {
    download: (request) => void platform.publish('download/job/add', request),
    multipleDownload: (requests) => void platform.publish('download/jobs/add', requests),
  }
  api.net = Object.assign(api.net ?? {}, downloads)
  answerOwnUpdates(api)
}
