import type { DataArguments } from '@/contract/services/platform'
import type { DataOf, TopicName } from '@/contract/topics'
import { onPageGone } from './bridge/pages'
import { createSlots } from './bridge/slots'

const slots = createSlots(setImmediate)

onPageGone(slots.drop)

/** Requests to the auxiliary windows, whose pages may still be loading: they wait for their first listener. */
const waiting = new Map<TopicName, unknown[]>([
  ['page-with-tabs/add', []],
  ['page/im/open', []],
  ['page/im/share', []],
  ['page/im/notify', []],
  ['page/messageNotify/open', []],
])
/** A window that never comes must not fill the memory. */
const MOST_WAITING = 20

/** Answers the number of the handler's slot. */
export function bind<T extends TopicName>(topic: T, handler: (data: DataOf<T>) => void) {
  const slot = slots.bind(topic, handler)
  for (const data of waiting.get(topic)?.splice(0) ?? []) slots.trigger(topic, data)
  return slot
}

export function trigger<T extends TopicName>(topic: T, ...[data]: DataArguments<DataOf<T>>) {
  const requests = waiting.get(topic)
  if (!requests || slots.isHeard(topic)) return slots.trigger(topic, data)
  if (requests.push(data) > MOST_WAITING) requests.shift()
}

export const unBind = (topic: TopicName, slot: number) => slots.unBind(topic, slot)
