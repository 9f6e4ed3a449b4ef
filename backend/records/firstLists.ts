/*
 * Fills in starter watch lists for a user who has none. The codes below are looked up in the
 * universe and stored as ids, one record for each list.
 */
import { words } from '@/dictionaries/words'
import type { Universe } from '../market/universe'
import type { RecordStore } from './store'

const watchLists = '10003'

const lists = {
  自选股: words(`
    600519.XSHG 000001.XSHG 399001.XSHE 000300.XSHG 000333.XSHE 600036.XSHG 601318.XSHG 300750.XSHE
    688981.XSHG 000001.XSHE 600000.XSHG 399006.XSHE 510300.XSHG 510050.XSHG HSI.XHKG-I 00700.XHKG-M
    09988.XHKG-M AAPL.XNAS NVDA.XNAS IF888.CCFX CU888.XSGE AU888.XSGE
  `),
  宏观观察: words(`
    T9888.CCFX TF888.CCFX DR007.MMCFES USDCNY.T.FXCFES USDCNH.ZIVE.RDNQ EURUSD.ZIVE.RDNQ GC001.XCEC
    BRN001.ICEE SC888.XINE RB888.XSGE SPX.GL-AMER N225.GL-N225
  `),
}

/** Gives a user who has no watch list yet some full ones. */
export function giveFirstLists(store: RecordStore, userId: string, universe: Universe) {
  // A single existing list is enough to stop here, so calling this again adds no duplicates.
  if (store.list(userId, watchLists).length) return
  for (const [name, keys] of Object.entries(lists)) {
    // A code the universe does not know is dropped, and the rest of the list is kept.
    const ids = keys.flatMap((key) => universe.find(key)?.id ?? [])
    // The value is the ids joined by commas, in base64.
    store.add(userId, watchLists, { name, value: Buffer.from(ids.join()).toString('base64') })
  }
}
