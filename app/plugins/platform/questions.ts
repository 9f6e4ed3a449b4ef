import type { DataOf, RequestTopics, TopicName } from '@/contract/topics'
import { bind, trigger, unBind } from '../../runtime/bus'

/** The longest that the main window may take. */
const PATIENCE = 2_000

/** Asks the main window over the bus; null when it does not answer. */
export function ask<T extends keyof RequestTopics>(topic: T, windowId: number) {
  const uuid = `${Date.now()}_${Math.random().toString(16).slice(2)}`
  const answerTopic = `${topic}-${uuid}` as TopicName

  return new Promise<RequestTopics[T]['answer'] | null>((resolve) => {
    const finish = (answer: unknown) => {
      clearTimeout(timer)
      unBind(answerTopic, slot)
      resolve((answer ?? null) as RequestTopics[T]['answer'] | null)
    }
    const slot = bind(answerTopic, finish)
    const timer = setTimeout(finish, PATIENCE, null)
    trigger(topic as TopicName, { uuid, windowId } as DataOf<TopicName>)
  })
}
