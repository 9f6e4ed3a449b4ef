/*
 * Holds the words that charts show, in Chinese and English, and lets a page replace them. Reading
 * and replacing pick the language by the same rule: English is the second of a pair, and every
 * other language number means the first. Both work on the table of one shared instance, so a
 * replaced text is what the next lookup returns.
 */
import { ChartLanguage } from '../constants/languages'

/**
 * The order within the pair is fixed, because the methods below address it by index 0 and 1.
 */
type TextTable = Record<string, [chinese: string, english: string]>

/**
 * The prefix keeps the wordings of different places apart: Open is "Open:" under Tooltip, "Open"
 * under DivTooltip and "O:" under KTitle. The weekdays use their Chinese name as the key.
 */
const defaults: TextTable = {
  'Tooltip-Open': ['开:', 'Open:'],
  'Tooltip-High': ['高:', 'High:'],
  'Tooltip-Low': ['低:', 'Low:'],
  'Tooltip-Close': ['收:', 'Close:'],
  'Tooltip-Price': ['价:', 'Price:'],
  'Tooltip-AvPrice': ['均:', 'Avg:'],
  'Tooltip-Increase': ['幅:', 'Chg:'],
  'Tooltip-Vol': ['量:', 'Vol:'],
  'Tooltip-Amount': ['额:', 'Amt:'],
  'Tooltip-Position': ['仓:', 'OI:'],
  'DivTooltip-Open': ['开盘', 'Open'],
  'DivTooltip-High': ['最高', 'High'],
  'DivTooltip-Low': ['最低', 'Low'],
  'DivTooltip-Close': ['收盘', 'Close'],
  'DivTooltip-ForeignClose': ['最新', 'Last'],
  'DivTooltip-FundClose': ['净值', 'Net value'],
  'DivTooltip-FundProfitClose': ['七日年化', '7-day yield'],
  'DivTooltip-InterestRate': ['利率', 'Rate'],
  'DivTooltip-Settlement': ['结算', 'Settle'],
  'DivTooltip-Vol': ['成交量', 'Volume'],
  'DivTooltip-InterBankBondOpen': ['开盘净价', 'Open price'],
  'DivTooltip-InterBankBondHigh': ['最高净价', 'High price'],
  'DivTooltip-InterBankBondLow': ['最低净价', 'Low price'],
  'DivTooltip-InterBankBondClose': ['收盘净价', 'Close price'],
  'DivTooltip-InterBankBondDefaultClose': ['净价', 'Net price'],
  'DivTooltip-InterBankBondOpenRate': ['开盘收益率', 'Open yield'],
  'DivTooltip-InterBankBondHighRate': ['最高收益率', 'High yield'],
  'DivTooltip-InterBankBondLowRate': ['最低收益率', 'Low yield'],
  'DivTooltip-InterBankBondCloseRate': ['收盘收益率', 'Close yield'],
  'DivTooltip-InterBankBondDefaultCloseRate': ['收益率', 'Yield'],
  'DivTooltip-InterBankBondPxChange': ['涨跌BP', 'Change BP'],
  'DivTooltip-InterBankBondVol': ['成交面额', 'Face value'],
  'DivTooltip-InterbankRepoVol': ['回购量', 'Repo volume'],
  'DivTooltip-Amount': ['成交额', 'Amount'],
  'DivTooltip-Position': ['持仓量', 'Interest'],
  'DivTooltip-Exchange': ['换手率', 'Turnover'],
  'DivTooltip-PxChange': ['涨跌', 'Change'],
  'DivTooltip-FundPxChange': ['估值涨跌', 'Change'],
  'DivTooltip-FundAnnualized': ['万份收益', 'Per 10,000'],
  'DivTooltip-Increase': ['涨幅', 'Change %'],
  'DivTooltip-FundIncrease': ['估值涨幅', 'Change %'],
  'DivTooltip-ChangeBP': ['涨跌BP', 'Change BP'],
  'DivTooltip-Date': ['日期', 'Date'],
  'DivTooltip-Time': ['时间', 'Time'],
  'DivTooltip-Price': ['价格', 'Price'],
  'DivTooltip-TickPrice': ['成交价', 'Price'],
  'DivTooltip-FundPrice': ['估值', 'Estimate'],
  'DivTooltip-AvPrice': ['均价', 'Average'],
  'DivTooltip-IndexAvPrice': ['领先', 'Lead'],
  'DivTooltip-DealPrice': ['成交价', 'Deal'],
  'DivTooltip-BuyPrice': ['买价', 'Bid'],
  'DivTooltip-SellPrice': ['卖价', 'Ask'],
  'DivTooltip-MiddlePrice': ['中间价', 'Middle'],
  'DivTooltip-MatchPrice': ['匹配价', 'Match'],
  'DivTooltip-AuctionIncrease': ['匹配涨幅', 'Match %'],
  'DivTooltip-AuctionVol': ['匹配量', 'Matched'],
  'DivTooltip-NoMatchVol': ['未匹配量', 'Unmatched'],
  'MTitle-Lead': ['领先:', 'Lead:'],
  'MTitle-AvPrice': ['均价:', 'Avg:'],
  'KTitle-Open': ['开:', 'O:'],
  'KTitle-High': ['高:', 'H:'],
  'KTitle-Low': ['低:', 'L:'],
  'KTitle-Close': ['收:', 'C:'],
  'KTitle-Increase': ['幅:', 'Chg:'],
  'Splash-Loading': ['数据加载中...', 'Loading...'],
  'Index-NotSupport': ['当前周期不支持该指标', 'Not available for this period'],
  周日: ['周日', 'Sun'],
  周一: ['周一', 'Mon'],
  周二: ['周二', 'Tue'],
  周三: ['周三', 'Wed'],
  周四: ['周四', 'Thu'],
  周五: ['周五', 'Fri'],
  周六: ['周六', 'Sat'],
}

/** The words that charts write, by key and language. */
class TextResource {
  /**
   * The copy is shallow: the table is the instance's own, but its pairs are still those of the
   * defaults. A pair must therefore be replaced, never written into.
   */
  private readonly texts: TextTable = { ...defaults }

  /** Answers the key itself for one that nobody defined. */
  GetText(key: string, language: number): string {
    // Only a missing entry falls back to the key; a text set to "" is returned as it is.
    // "KTitle-Open" gives "O:" for English and "开:" for any other language.
    return this.texts[key]?.[language === ChartLanguage.EN ? 1 : 0] ?? key
  }

  /** Replaces single texts of one language. */
  SetTextResource(table: Record<string, string>, language: number): void {
    for (const [key, text] of Object.entries(table)) {
      // Spreading makes a new pair, which keeps the defaults intact. For an unknown key both
      // places start with the new text, so the other language shows it too: "Hi" set in English
      // gives ["Hi", "Hi"], and a later Chinese text changes only the first.
      const both: [string, string] = [...(this.texts[key] ?? [text, text])]
      both[language === ChartLanguage.EN ? 1 : 0] = text
      this.texts[key] = both
    }
  }
}

/**
 * Texts replaced here change for every chart that reads this instance.
 */
export const ChartTextResource = new TextResource()
