import { defineStore } from 'pinia'
import { getChartGlobalAttr, setChartGlobalAttr } from '../choices/chartSettings'
import { fit } from '../storage/fit'

/** A price line that a tick chart may show. */
export interface SeriesOption {
  id: string
  name: string
  businessType?: number
  isShow: boolean
  /** A style variable. */
  color: string
}

const series = (id: string, name: string, line: number, businessType?: number): SeriesOption => ({
  id,
  name,
  ...(businessType && { businessType }),
  isShow: true,
  color: `--quote-chart-line-color-${line}`,
})

const buyPrice = () => series('buyPrice', '买价', 1, 2)
const sellPrice = () => series('sellPrice', '卖价', 2, 3)
const dealPrice = () => series('dealPrice', '成交价', 3)
const foreignSeries = () => [dealPrice(), buyPrice(), sellPrice()]

/** Kept in the page storage, each under its own name. */
const kept = () => ({
  /** 0 as traded, 1 adjusted forward, 2 backward. */
  klineRight: 1,
  fundRight: 0,
  /** 1 close line, 2 bars, 3 candles, 5 tower line. */
  drawType: 3,
  bondDrawType: 1,
  dBondDrawType: 1,
  /** How many price gaps a K-line chart marks. */
  gapAmount: 0,

  mainIndexType: 'MA6',
  mainIndexTypeIntegrated: 'MA6',
  mainIndexTypeFund: 'MA6',
  mainIndexTypeFundIntegrated: 'MA6',
  mainIndexShow: true,
  mainIndexShowIntegrated: true,
  mainIndexFundShow: false,
  mainIndexFundShowIntegrated: false,
  mainIndexInterbankRateShow: false,

  periodKlineIntegrated: 6,
  flipCoordinatesKline: false,
  flipCoordinatesKlineIntegrated: false,
  flipCoordinatesTrendIntegrated: false,
  isDrawAverageLineIntegrated: true,

  splitTypeTrend: 0,
  splitTypeIntegrated: 0,
  splitTypeTick: 2,
  splitTypeTickIntegrated: 2,
  splitTypeForeignTick: 2,
  splitTypeGlobalForeignTick: 2,
  splitTypeGlobalForeignTickIntegrated: 2,

  foreignKlineSelected: 'dealPrice',
  foreignKlineSelectedForFSRH: 'dealPrice',
  goldForeignKlineSelected: 'dealPrice',
  goldForeignKlineSelectedForGWRX: 'dealPrice',
  globalForeignKlineDataOptions: 2,
  globalForeignKlineTimezone: 'complex',
  globalForeignTickDataOptions: ['buyPrice', 'sellPrice', 'middlePrice'],
  globalForeignHistoryTickDataOptions: [
    buyPrice(),
    sellPrice(),
    series('middlePrice', '中间价', 3, 1),
  ],
  foreignHistoryTickDataOptions: foreignSeries(),
  foreignTickDataOptions: foreignSeries(),
  goldForeignDataOptions: [dealPrice(), series('basePrice', '基准价', 4), buyPrice(), sellPrice()],
})

type Kept = ReturnType<typeof kept>

/** Names that earlier records use. */
const storedNames: { [K in keyof Kept]?: string } = {
  goldForeignDataOptions: 'goldForeignTickDataOptions',
}

const storedName = (name: keyof Kept) => storedNames[name] ?? name

/** What all charts of the page share. */
export const useChartStore = defineStore('chart', {
  state: () => ({
    ...kept(),
    isIndexRedGreen: true,
    volIndexType: 'VOL',
    drawPictureToolKlineShow: false,
    drawPictureToolTrendShow: false,
    /** The most indicator windows that a chart offers. */
    maxWindowCount: 6,
    globalForeignKlineTimezoneOptions: [
      { value: 'complex', name: '综合时区', id: 'RDNQ' },
      { value: 'asia', name: '亚洲时区', id: 'RDNQAS' },
      { value: 'europe', name: '欧洲时区', id: 'RDNQEU' },
      { value: 'america', name: '美洲时区', id: 'RDNQNA' },
    ],
  }),

  actions: {
    /** Changes a setting for all charts, and for the next start. Nothing given changes nothing. */
    change<K extends keyof Kept>(name: K, value: Kept[K] | undefined) {
      if (value === undefined || value === null) return
      setChartGlobalAttr(storedName(name), value)
      Object.assign(this, { [name]: value })
    },
    changeIsIndexRedGreen(isRedGreen: boolean) {
      this.isIndexRedGreen = isRedGreen
    },
    changeVolIndexType(type: string) {
      this.volIndexType = type
    },
    changeDrawPictureToolKlineShow(isShown: boolean) {
      this.drawPictureToolKlineShow = isShown
    },
    changeDrawPictureToolTrendShow(isShown: boolean) {
      this.drawPictureToolTrendShow = isShown
    },
    /** Takes the settings of earlier starts. */
    restore() {
      const stored = getChartGlobalAttr() ?? {}
      for (const [name, usual] of Object.entries(kept()))
        Object.assign(this, { [name]: fit(stored[storedName(name as keyof Kept)], usual) })
    },
  },
})
