import { defineStore } from 'pinia'
import { markRaw } from 'vue'
import type { StockCodeKey } from '@/contract/security'
import type { TabMeta } from '@/contract/topics'
import { formatProdCode, formatProdName } from '@/dictionaries/identity/display'
import { isEqualStock, keyOf } from '@/dictionaries/identity/securities'
import { isHQ } from '../flags'
import { QUOTE } from '../functions/functionCodes'
import { nextSecurity } from '../jumps/nextSecurity'
import { beginJump, type Jump, newestJump, requestTab, claimView } from '../jumps/order'
import { storage } from '../storage/pageStorage'
import { getDevicePixelRatio } from '../utils/domUtils'
import { zuf } from '../zuf'
import { runLatest } from './runLatest'
import { useShortcutKeyStore } from './shortcutKey'

/** "SUSPEND": the computer is on line, but the quotes of the Shanghai market are not. */
export type NetworkStatus = 'ONLINE' | 'OFFLINE' | 'SUSPEND'

/** The start of the main window: quotes are asked for, prepared, there. */
export type LoadingStatus = 1 | 2 | 3

const loadingTexts = { 1: '正在请求行情数据...', 2: '正在初始化行情数据...', 3: '' }

/** Paging through a list by keyboard settles only where it stops. */
const SETTLING_TIME = 200

/** Somebody opens the quote view. Without params, it keeps those that it has. */
interface Opening {
  params?: object
}

interface Choice {
  /** When the user asked for it, if that was before it was found. */
  jump?: Jump
  /** He makes no further choice, such as by paging on. */
  isFinal?: boolean
  /** Asked when it has settled: following a security also brings the quote view to the front. */
  isWanted?: () => boolean
  opening?: Opening
  /** Names a security of which only the code is known. */
  nameOf?: (key: string) => Promise<string | undefined>
}

const SIMILAR_KLINE = 'similarKlineStockInfo'

/** What the views show until somebody chooses another one. */
export const firstSecurity: StockCodeKey = {
  prod_code: '600000',
  finance_mic: 'XSHG',
  hq_type_code: 'ESA.M',
  prod_name: '浦发银行',
}

/** With native quotes, only if it is asked for. */
function showQuoteView({ prod_name }: StockCodeKey, jump: Jump, opening?: Opening) {
  if (isHQ && !opening) return undefined
  useShortcutKeyStore().setGoBackQuote(true)
  const name = isHQ ? undefined : `行情-${prod_name ?? ''}`
  return requestTab({ name, code: QUOTE, ...opening }, jump)
}

interface Chosen extends Choice {
  security: StockCodeKey
  jump: Jump
}

const choosing = runLatest(async (choice: Chosen, isLatest) => {
  const { security, nameOf } = choice
  const key = keyOf(security)
  security.hq_type_code ||= (await zuf.api.fin.cache.getHqTypeCode(key)) ?? ''
  if (nameOf) security.prod_name ||= await nameOf(key)
  if (!isLatest() || choice.isWanted?.() === false) return
  const shown = useCommonStore().commitStockCodeKey(security, choice)
  zuf.channel.publish('quote/relatedPlate', { code: security, eventName: 'change' })
  await shown
}, SETTLING_TIME)

/** Where the user has got to, though the views may still show an earlier one. */
export const chosenSecurity = () => choosing.latest()?.security ?? useCommonStore().stockCodeKey

/** Working state that the views of a page share. */
export const useCommonStore = defineStore('common', {
  state: () => ({
    networkStatus: 'ONLINE' as NetworkStatus,
    /** A quote server is away, so that the quotes of its markets stand still. */
    lacksQuotes: false,
    fontFamily: 'Helvetica Neue,PingFangSC-Regular,Arial,Microsoft YaHei',
    /** The security that the views follow. */
    stockCodeKey: { ...firstSecurity },
    selectedTab: {} as Partial<TabMeta> & Record<string, unknown>,
    setSelectedTabNameObj: {} as { name?: string } & Record<string, unknown>,
    loadingStatus: 1 as LoadingStatus,
    relatedPlateCode: null as StockCodeKey | null,
    dblclickRelatedPlate: false,
    isKeydownCmdOrCtrl: false,
    devicePixelRatio: getDevicePixelRatio(),
    isShowQuotePlate: true,
    /** The securities that the quote view steps through. */
    currProductList: [] as StockCodeKey[],
    showSimpleBoard: true,
    debtDataPermission: false,
    stockDataPermission: false,
    /** The type found for a currency fund, by the fund's key. */
    currencyFundCache: {} as Record<string, unknown>,
    similarKlineStockInfo: {
      stock: {
        prod_code: '600519',
        finance_mic: 'XSHG',
        hq_type_code: 'ESA.M',
        prod_name: '贵州茅台',
      } as StockCodeKey,
      kline_count: 30,
    },
  }),

  getters: {
    selectedTabId: ({ selectedTab }) => selectedTab.code,
    selectedTabName: ({ selectedTab }) => selectedTab.name,
    loadingText: ({ loadingStatus }): string | undefined => loadingTexts[loadingStatus],
    isStock: ({ stockCodeKey: { prod_code, finance_mic, hq_type_code } }) =>
      Boolean(prod_code && finance_mic && hq_type_code),
  },

  actions: {
    /** Makes another security the one that the views follow. It may come without its type. */
    async updateStockCodeKey(
      security: StockCodeKey,
      { jump = beginJump(), ...choice }: Choice = {},
    ) {
      if (!claimView(QUOTE, jump)) return
      const shown = choosing.call({ security, jump, ...choice })
      if (choice.isFinal) choosing.hurry()
      await nextSecurity.follow(jump, shown, choosing.hurry)
    },

    /** Shows the quote view too, also when the security stays the same. */
    commitStockCodeKey(security: StockCodeKey, { jump = newestJump(), opening }: Choice = {}) {
      const shown = showQuoteView(security, jump, opening)
      const current = this.stockCodeKey
      const isSame =
        isEqualStock(current, security) && current.hq_type_code === security.hq_type_code
      if (!isSame || !current.display_prod_code) {
        security.display_prod_code = formatProdCode(security)
        security.prod_name = formatProdName(security)
        this.stockCodeKey = security
      }
      return shown
    },

    changeNetworkStatus(status: NetworkStatus) {
      this.networkStatus = status
    },
    setSelectedTab(tab: Partial<TabMeta> & Record<string, unknown>) {
      this.selectedTab = tab
    },
    commitSelectedTabNameObj(record: { name?: string } & Record<string, unknown>) {
      this.setSelectedTabNameObj = record
    },
    updateSelectedTabName(name: string) {
      this.setSelectedTabNameObj.name = name
    },
    changeLoadingStatus(status: LoadingStatus) {
      this.loadingStatus = status
    },
    setRelatedPlateCode(security: StockCodeKey | null) {
      this.relatedPlateCode = security
    },
    commitDblclickRelatedPlate(clicked: boolean) {
      this.dblclickRelatedPlate = clicked
    },
    setIsKeydownCmdOrCtrl(isDown: boolean) {
      this.isKeydownCmdOrCtrl = isDown
    },
    setDevicePixelRatio(ratio: number) {
      this.devicePixelRatio = ratio
    },
    setIsShowQuotePlate(isShown: boolean) {
      this.isShowQuotePlate = isShown
    },
    updateCurrProductList(securities: StockCodeKey[]) {
      for (const security of securities) security.display_prod_code = formatProdCode(security)
      // Whole markets come here; nothing watches their single securities.
      this.currProductList = markRaw(securities)
    },
    setShowSimpleBoard(isShown: boolean) {
      this.showSimpleBoard = isShown
    },
    setDebtDataPermission(isGranted: boolean) {
      this.debtDataPermission = isGranted
    },
    setStockDataPermission(isGranted: boolean) {
      this.stockDataPermission = isGranted
    },
    updateCurrencyFundCache({ key, value }: { key: string; value: unknown }) {
      this.currencyFundCache[key] = value
    },

    /** Takes the choice of an earlier start. */
    restoreSimilarKline() {
      const stored = storage.get<typeof this.similarKlineStockInfo>(SIMILAR_KLINE)
      if (stored) this.similarKlineStockInfo = { ...this.similarKlineStockInfo, ...stored }
    },
    updateSimilarKlineStock(stock?: StockCodeKey) {
      if (stock) this.commitSimilarKline({ stock })
    },
    updateSimilarKlineCount(count?: number) {
      if (count) this.commitSimilarKline({ kline_count: count })
    },
    commitSimilarKline(change: { stock?: StockCodeKey; kline_count?: number }) {
      this.similarKlineStockInfo = { ...this.similarKlineStockInfo, ...change }
      storage.set(SIMILAR_KLINE, this.similarKlineStockInfo)
    },
  },
})
