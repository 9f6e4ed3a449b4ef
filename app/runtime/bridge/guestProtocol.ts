import type { GuestEvent } from '@/contract/services/runtime'
import type { KeyboardWizardEvent } from '@/contract/topics'
import type { Member, Members } from './members'

/** What every guest may tell, outside sites included. */
export type GuestReport = GuestEvent | ({ type: 'key' } & KeyboardWizardEvent)

/** How guests report. */
export const REPORTS = '__zufReport'

/** The services of a page from one of the listed servers: it finds this function, and others do not. */
export const channelOf = (origin: string) => `__zufSend ${origin}`

const calls = (names: string): Members =>
  Object.fromEntries(names.split(/\s+/).map((name) => [name, { kind: 'call' } as const]))

const list: Member = { kind: 'known', value: '[]' }

/** All that such a page may call; answers known at once are filled in when it says hello. */
export const guestServices: Record<string, Members> = {
  platform: calls(
    `openPage executeFunctionByCode nativeActions publish setParam getParam getAllTabsMeta getActiveTab
    closeTab closeTabById closeWindow startEditing stopEditing switchTabById forceRefreshTab
    forceRefreshTabById forceRefreshHomeTab refreshMenu showWindow`,
  ),
  net: calls('download'),
  quote: calls('subscribe marketSubscribe'),
  im: calls('openShare pushMessageStatus openScreenshoter copy'),
  favorite: { getFavoriteMenu: list, getChosenMenu: list },
  individual: {
    ...calls('openIndividualManager'),
    getIndividualGroup: list,
    getIndividualStock: { kind: 'knownBy', value: { answers: {}, none: [], other: '[]' } },
  },
}
