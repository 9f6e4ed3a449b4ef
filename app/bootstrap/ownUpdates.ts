import type { PageServices } from '@/contract/services'
import { toChosenMenu, toFavoriteMenu } from '../plugins/favorite/answers'
import { toGroups, toStocksByGroup } from '../plugins/individual/answers'
import { keepCopy } from './services'

type Update = (text: string) => Promise<void>

/** By service and update: the answers that it changes, and what they become. */
const updates = {
  favorite: {
    updateFavoriteMenu: { getFavoriteMenu: toFavoriteMenu },
    updateChosenMenu: { getChosenMenu: toChosenMenu },
  },
  individual: {
    updateOptional: { getIndividualGroup: toGroups, getIndividualStock: toStocksByGroup },
  },
}

/** A page reads what it has just written, without waiting for the main process to send the new copy. */
export function answerOwnUpdates(api: PageServices) {
  for (const [name, ofService] of Object.entries(updates)) {
    const service = api[name as never] as Record<string, Update> | undefined
    // Another application has other plugins.
    if (!service) continue
    for (const [update, answers] of Object.entries(ofService)) {
      const send = service[update]!
      service[update] = async (text) => {
        for (const [getter, toAnswer] of Object.entries<(text: string) => unknown>(answers))
          keepCopy(`${name}.${getter}`, toAnswer(text))
        return send(text)
      }
    }
  }
}
