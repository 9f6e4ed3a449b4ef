type Handler = (data: never) => void

/**
 * Topics with numbered handler slots: the rules of the bus and of every page's own channel. Lists only grow, so a
 * slot number stays what it is; a handler always runs later than the publish call, in a task of its own.
 */
export function createSlots(schedule: (task: () => void) => void) {
  const topics = new Map<string, (Handler | undefined)[]>()

  return {
    bind(topic: string, handler: Handler) {
      const slots = topics.get(topic) ?? []
      topics.set(topic, slots)
      return slots.push(handler) - 1
    },
    trigger(topic: string, data: unknown) {
      for (const handler of topics.get(topic) ?? [])
        if (handler) schedule(() => handler(data as never))
    },
    isHeard: (topic: string) => !!topics.get(topic)?.some(Boolean),
    unBind(topic: string, slot: number) {
      const slots = topics.get(topic)
      if (slots?.[slot]) slots[slot] = undefined
    },
    /** Empties every slot whose handler fits. */
    drop(fits: (handler: Handler) => boolean) {
      for (const slots of topics.values())
        for (const [slot, handler] of slots.entries())
          if (handler && fits(handler)) slots[slot] = undefined
    },
  }
}
