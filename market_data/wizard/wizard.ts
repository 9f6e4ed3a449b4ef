import type {
  PlateInfo,
  SecurityInfo,
  ShortcutEntry,
  WizardItem,
  WizardQuery,
} from '@/contract/services/market'
import { isHQ, isWizardSort } from '@/app_shell/flags'
import { findSignIn } from '@/app_shell/network/signIn'
import { readStoredShortcuts, useKeyboardStore } from '@/app_shell/store/keyboard'
import { plateNames } from '@/dictionaries/codes/plates'
import { codeTableModal } from '../plates/codeTable'
import { findShortcuts } from './ranking'
import { loadSearchWorker } from './searchWorker'
import { addMenus, addPlates, fixedShortcuts } from './shortcuts'

/** The plates that the rate rankings list. */
const rankedPlates = [
  plateNames.quanBuAGu,
  plateNames.shangZhengAGu,
  plateNames.shangZhengBGu,
  plateNames.shenZhengAGu,
  plateNames.shenZhengBGu,
  plateNames.shangZhengJiJin,
  plateNames.shenZhengJiJin,
  plateNames.chuangYeBan,
  plateNames.keChuangBan,
]

async function offerShortcuts(plates: PlateInfo[]) {
  const [user, stored] = await Promise.all([findSignIn(), readStoredShortcuts()])
  const shortcuts = fixedShortcuts()
  addPlates(shortcuts, plates)
  const authorities = user?.authorities
  if (authorities) {
    addMenus(shortcuts, authorities.menus ?? [], authorities.functionDatas ?? [], stored)
  }
  await useKeyboardStore().addShortcuts(shortcuts)
}

const findRankedPlates = () => codeTableModal.getPlateInfoByName(rankedPlates)

/** Builds the page's hot keys. They are offered at once, and keep working when the plates of the rankings fail. */
export async function initCacheAndShortcuts() {
  await offerShortcuts([])
  await offerShortcuts(await findRankedPlates())
}

/** A rate ranking with its plate, which the start may not have found. */
export async function withPlate(ranking: ShortcutEntry): Promise<ShortcutEntry> {
  if (ranking.id !== undefined) return ranking
  const completed = { ...ranking }
  addPlates({ completed }, await findRankedPlates())
  return completed
}

/**
 * Hot keys first, then securities. A search that a newer one has cancelled answers nothing. The first one is taken of
 * what is entered, so that a hot key waits for no server then.
 */
function searchOnServer(
  { inputKey, count, shortcuts, filterMarket, isEntered }: WizardQuery,
  callback: (items: WizardItem[], isFailed: boolean) => void,
) {
  const findHotKeys = () =>
    shortcuts ? findShortcuts(useKeyboardStore().shortcutsData, inputKey, count) : []
  const entered = isEntered ? findHotKeys() : []
  if (entered.length) return callback(entered, false)

  const answer = (securities: SecurityInfo[], isFailed = false) =>
    callback(isWizardSort ? findHotKeys() : [...findHotKeys(), ...securities], isFailed)
  codeTableModal
    .getProductListByCode(inputKey, filterMarket, isEntered)
    .then(answer, (error: Error) => {
      if (error.name !== 'AbortError') answer([], true)
    })
}

export const getWizardData: typeof searchOnServer = isHQ
  ? (query, callback) => void loadSearchWorker().then((own) => own.searchOnWorker(query, callback))
  : searchOnServer
