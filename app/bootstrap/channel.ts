import type { Channel } from '@/contract/zuf'
import { createSlots } from '../runtime/bridge/slots'

/** Runs each task by itself, right after what is running now; a timer would wait for four milliseconds. */
export function createScheduler() {
  const tasks: (() => void)[] = []
  const { port1, port2 } = new MessageChannel()
  port1.onmessage = () => tasks.shift()?.()
  return (task: () => void) => {
    tasks.push(task)
    port2.postMessage(0)
  }
}

const slots = createSlots(createScheduler())

export const channel: Channel = {
  subscribe: slots.bind,
  publish: (topic, ...[data]) => slots.trigger(topic, data),
  unSubscribe: slots.unBind,
}
