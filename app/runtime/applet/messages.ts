import type { AppletLogEntry, InvokeReply } from '@/contract/services/applet'

export type ToThread =
  | { type: 'eval'; message: string }
  | { type: 'callback'; message: { callbackId: number; data: InvokeReply } }

export type FromThread =
  | { type: 'patch'; data: { code: string; pageId: string } }
  | { type: 'log'; data: AppletLogEntry }
  | { type: 'invoke'; data: { name: string; params: unknown; pageId?: string }; callbackId: number }

export const ok = (data: unknown = {}): InvokeReply => ({ info: { error_code: 0 }, data })

export const failed = (data: unknown): InvokeReply => ({ info: { error_code: 1 }, data })

/** One direction: what is posted waits until somebody receives, and is a direct call from then on. */
export function createMailbox<Message>() {
  const waiting: Message[] = []
  let receiver: ((message: Message) => void) | undefined
  return {
    post: (message: Message) => void (receiver ? receiver(message) : waiting.push(message)),
    receive(handler: (message: Message) => void) {
      // What the handler causes must not overtake what still waits.
      for (let next; (next = waiting.shift());) handler(next)
      receiver = handler
    },
    close() {
      waiting.length = 0
      receiver = () => undefined
    },
  }
}
