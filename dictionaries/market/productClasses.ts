/** The kinds of markets by their numbers, which boards, panels and stored layouts go by. */
export const Category = {
  ShanghaiShare: 1010,
  ShenzhenShare: 1020,
  HongKongShare: 1030,
  HongKongWarrant: 1040,
  UsShare: 1050,
  NeeqShare: 1060,
  ChineseFuture: 2000,
  CffexFuturesIndex: 2010,
  CiticsFuturesIndex: 2020,
  ChineseFutureV2: 2030,
  Arbitrage: 2050,
  CustomArbitrage: 2060,
  CommodityFuturesIndex: 2070,
  ForeignFuture: 2080,
  ShareOption: 3010,
  CommodityOption: 3020,
  ExchangeFund: 4000,
  Etf: 4010,
  HongKongFund: 4020,
  Reit: 4030,
  ExchangeBond: 5000,
  HongKongBond: 5010,
  BeijingConvertible: 5020,
  Convertible: 5030,
  HomeIndex: 6000,
  HongKongIndex: 6010,
  GlobalIndex: 6020,
  PlateIndex: 6030,
  CommodityPriceIndex: 6050,
  ExchangeCommodityIndex: 6060,
  InHouseIndex: 6070,
  CsiDayEndIndex: 6080,
  CsiIndex: 6090,
  InterbankFx: 7000,
  FxForward: 7010,
  FxSwap: 7020,
  CentralParity: 7030,
  GlobalFx: 7040,
  RmbIndex: 7050,
  RmbSpot: 7060,
  CrossSpot: 7070,
  FxMarket: 7080,
  BondIndex: 8000,
  InterbankBond: 8010,
  MoneyRate: 8020,
  InterbankRepo: 8030,
  BondForward: 8040,
  OpenFund: 9000,
  Gold: 13000,
  GoldForward: 13010,
  Reserved: 13020,
}

const family = (thousand: number) => (category: number) => Math.floor(category / 1000) === thousand

export const isOption = family(3)
export const isExchangeFund = family(4)
export const isFx = family(7)
export const isInterbank = family(8)
export const isGold = (category: number) =>
  category === Category.Gold || category === Category.GoldForward
export const isFxOrGold = (category: number) => isFx(category) || isGold(category)

/** Shares of Shanghai and Shenzhen. */
export const homeShares: readonly number[] = [Category.ShanghaiShare, Category.ShenzhenShare]
/** Shares of Shanghai, Shenzhen and Hong Kong. */
export const chineseShares: readonly number[] = [...homeShares, Category.HongKongShare]
export const futuresIndices: readonly number[] = [
  Category.CffexFuturesIndex,
  Category.CiticsFuturesIndex,
  Category.CommodityFuturesIndex,
]
/** Futures with their spreads and indices. */
export const futures: readonly number[] = [
  Category.ChineseFuture,
  Category.ForeignFuture,
  Category.Arbitrage,
  ...futuresIndices,
]
export const interbankFx: readonly number[] = Object.values(Category).filter(
  (category) => isFx(category) && category !== Category.GlobalFx,
)
/** Currency pairs for which a central parity is fixed. */
export const spotFx: readonly number[] = [Category.RmbSpot, Category.CrossSpot]
/** What banks quote on both sides, under a key of its own beside the deals. */
export const quotedBothWays: readonly number[] = [
  Category.InterbankFx,
  Category.FxSwap,
  ...spotFx,
  Category.Gold,
]
