import type { DataArguments } from '@/contract/services/platform'
import type { DataOf, TopicName } from '@/contract/topics'
import { onPageGone } from './bridge/pages'
import { createSlots } from './bridge/slots'

const slots = createSlots(setImmediate)

onPageGone(slots.drop)

/** Answers the number of the handler's slot. */
export const bind = <T extends TopicName>(topic: T, handler: (data: DataOf<T>) => void) =>
  slots.bind(topic, handler)

export const trigger = <T extends TopicName>(topic: T, ...[data]: DataArguments<DataOf<T>>) =>
  slots.trigger(topic, data)

export const unBind = (topic: TopicName, slot: number) => slots.unBind(topic, slot)
