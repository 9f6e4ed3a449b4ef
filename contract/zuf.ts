import type { PageServices } from './services'
import type { DataArguments } from './services/platform'
import type { ChannelTopics } from './topics'

/** Topics inside one page: the same rules as the bus. */
export interface Channel {
  subscribe<T extends keyof ChannelTopics>(
    topic: T,
    handler: (data: ChannelTopics[T]) => void,
  ): number
  publish<T extends keyof ChannelTopics>(topic: T, ...data: DataArguments<ChannelTopics[T]>): void
  unSubscribe(topic: keyof ChannelTopics, slot: number): void
}

/** Key combinations of the page, such as "ctrl+s"; without one, every key press. */
export interface KeyCombinations {
  register(
    combination: string | null | false | undefined,
    handler: (event?: KeyboardEvent) => void,
  ): number
  unregister(combination: string | null | false | undefined, slot: number): void
}

/** What every application page finds as `zuf`. */
export interface Zuf {
  /** The id of the window that hosts the page. */
  readonly id: number
  /** -1 before the main window exists. */
  getMainWindowID(): Promise<number>
  api: PageServices
  channel: Channel
  shortcuts: KeyCombinations
  readonly client: string
  /** A tab is being edited: its id, or true when nobody knows which. */
  __tabEditing?: string | boolean
}
