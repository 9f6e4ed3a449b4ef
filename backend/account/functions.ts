/**
 * The functions that the account service hands out, as the menu shows them:
 * bar → group → entries "command caption English [hot key] [parameter]". A command that names no view is a web page.
 */
export interface MenuRow {
  command: string
  caption: string
  english: string
  hotKey: string
  /** The function's own identity, when it is more than its command. */
  code?: string
  /** The address of its page, or what its view opens with. */
  parameter?: string
}

export interface MenuGroup {
  caption: string
  english: string
  entries: MenuRow[]
}

export interface MenuBar {
  caption: string
  english: string
  image: string
  groups: MenuGroup[]
}

const rowsOf = (text: string): MenuRow[] =>
  text
    .trim()
    .split('\n')
    .map((line) => {
      const cells = line.trim().split(/\s*\|\s*/)
      const [command = '', caption = '', english = '', hotKey = '', parameter] = cells
      return { command, caption, english, hotKey, parameter }
    })

const group = (caption: string, english: string, text: string): MenuGroup => ({
  caption,
  english,
  entries: rowsOf(text),
})

/** The research pages, one kind of instrument each: code and kind. */
const researchPages = rowsOf(`
  MBQ1000200 | 沪深F9 | Stocks F9 | HSF9
  MBQ1000391 | 京市F9 | Beijing F9 | JSF9
  MBQ1000210 | 港股F9 | Hong Kong F9 | GGF9
  MBQ1000220 | 三板F9 | NEEQ F9 | SBF9
  MBQ1000230 | 指数F9 | Indices F9 | ZSF9
  MBQ1000240 | 信用债F9 | Credit Bonds F9 | XYZF9
  MBQ1000241 | 利率债F9 | Rate Bonds F9 | LLZF9
  MBQ1000242 | 可转债F9 | Convertibles F9 | KZZF9
  MBQ1000265 | ABS债F9 | ABS F9 | ABSF9
  MBQ1000250 | 国债期货F9 | Treasury Futures F9 | GZQHF9
  MBQ1000860 | 商品F9 | Commodities F9 | SPF9
  MBQ1000870 | 股指F9 | Index Futures F9 | GZF9
  MBQ1000260 | 基金F9 | Funds F9 | JJF9
`)

const researchKinds: Record<string, string> = {
  MBQ1000200: 'JYF9',
  MBQ1000391: 'JYF9',
  MBQ1000210: 'HKF9',
  MBQ1000220: 'NQF9',
  MBQ1000230: 'INDEXF9',
  MBQ1000240: 'BONDF9',
  MBQ1000241: 'BONDF9RateSecurities',
  MBQ1000242: 'BONDF9Convertible',
  MBQ1000265: 'ABSF9',
  MBQ1000250: 'TBFutureF9',
  MBQ1000860: 'FUTURESF9',
  MBQ1000870: 'SIFutureF9',
  MBQ1000260: 'FUNDF9',
}

const ALL_A_SHARES = '1101001'

export const menuBars: MenuBar[] = [
  {
    caption: '行情',
    english: 'Quotes',
    image: 'hangqing',
    groups: [
      group(
        '行情报价',
        'Boards',
        `
        10200 | 行情列表 | Quote Board | HQ | ${ALL_A_SHARES}
        10101 | 自选股监控 | Watch List | ZX
        10201 | 股票排名 | Stock Ranking | GPPM
        10205 | 指数排名 | Index Ranking | ZSPM
        10206 | 期货排名 | Futures Ranking | QHPM
        10207 | 基金排名 | Fund Ranking | JJPM
        10208 | 债券排名 | Bond Ranking | ZQPM
        10203 | AB股对比 | A/B Comparison | ABDB
        10204 | AH股对比 | A/H Comparison | AHDB
        10209 | 沪深港通 | Stock Connect | HSGT
        `,
      ),
      group(
        '个股行情',
        'Securities',
        `
        10100 | 个股行情 | Security | GGHQ
        10105 | 多股同列 | Multiple Securities | DG
        10106 | 多周期 | Multiple Periods | DZQ
        10102 | 价量分布 | Volume at Price | JLFB
        10103 | 历史成交 | Past Trades | LSCJ
        10104 | 成交明细 | Tick Detail | CJMX
        10107 | 短线精灵 | Signals | DX
        10108 | 预警 | Price Alerts | YJ
        `,
      ),
      group(
        '商品期货',
        'Commodities',
        `
        10202 | 商品行情 | Commodity Board | SP
        10214 | LME行情 | LME Board | LME
        10215 | 商品期权波动率 | Commodity Option Volatility | SPBDL
        10216 | 热门套利 | Arbitrage Ideas | RMTL
        10218 | 商品股票联动 | Commodities and Stocks | SPGP
        `,
      ),
    ],
  },
  {
    caption: '综合屏',
    english: 'Screens',
    image: 'zonghe',
    groups: [
      group(
        '股票',
        'Equities',
        `
        10300 | 沪深综合屏 | Shanghai-Shenzhen | HS
        10301 | 港股综合屏 | Hong Kong | HK
        10315 | 美股综合屏 | United States | US
        10302 | 基金综合屏 | Funds | JJZH
        10701 | 全球指数 | Global Indices | QQZS
        10702 | 其他指数 | Other Indices | QTZS
        `,
      ),
      group(
        '商品与期权',
        'Commodities and Options',
        `
        10304 | 商品综合屏 | Commodities | SPZH
        10308 | 全球商品 | Global Commodities | QQSP
        10309 | 国际期货 | International Futures | GJQH
        10306 | 期权综合屏 | Options | QQZH
        `,
      ),
    ],
  },
  {
    caption: '固定收益',
    english: 'Fixed Income',
    image: 'zhaiquan',
    groups: [
      group(
        '债券',
        'Bonds',
        `
        10303 | 债券综合屏 | Bonds | ZQ
        10210 | 交易所债券 | Exchange Bonds | JYSZQ
        10211 | 银行间债券 | Interbank Bonds | YHJZQ
        10212 | 信用债基准 | Credit Benchmarks | XYZJZ
        10213 | 利率债基准 | Rate Benchmarks | LLZJZ
        10109 | 债券成交 | Bond Transactions | ZQCJ
        10310 | 债券远期 | Bond Forwards | ZQYQ
        10311 | 债券指数 | Bond Indices | ZQZS
        10312 | 债券借贷 | Securities Lending | ZQJD
        10314 | 债券收益率曲线 | Yield Curves | SYLQX
        `,
      ),
      group(
        '利率',
        'Rates',
        `
        10305 | 货币综合屏 | Money Market | HBZH
        10313 | 利率互换 | Rate Swaps | LLHH
        10317 | 利率互换期权 | Swaptions | HHQQ
        10318 | 利率上下限期权 | Caps and Floors | SXXQQ
        10319 | CFETS利率互换期权 | CFETS Swaptions | CFHHQQ
        10320 | CFETS利率上下限期权 | CFETS Caps and Floors | CFSXXQQ
        10321 | 利率曲线 | Rate Curves | LLQX
        10322 | 基准利率 | Benchmark Rates | JZLL
        `,
      ),
    ],
  },
  {
    caption: '外汇',
    english: 'FX',
    image: 'waihui',
    groups: [
      group(
        '外汇行情',
        'FX Quotes',
        `
        10307 | 外汇综合屏 | FX | WH
        10500 | 人民币外汇 | RMB FX | RMBWH
        10501 | 外币对 | Foreign Currency Pairs | WBD
        10502 | 交叉汇率 | Cross Rates | JCHL
        10503 | 银行牌价 | Bank Rates | YHPJ
        10504 | 离岸人民币 | Offshore RMB | LARMB
        10506 | SDDS汇率 | SDDS Rates | SDDS
        10217 | 黄金询价 | CFETS Gold | HJXJ
        `,
      ),
      group(
        '外汇衍生品',
        'FX Derivatives',
        `
        10505 | 外汇期权波动率 | FX Option Volatility | WHBDL
        10507 | 外币拆借 | Foreign Lending | WBCJ
        10508 | 外币隐含利率 | Implied Rates | WBYHLL
        10509 | 人民币期权 | CNY Options | RMBQQ
        10510 | 外汇掉期曲线 | FX Swap Curve | WHDQ
        10511 | 外币期权 | Foreign Currency Options | WBQQ
        `,
      ),
    ],
  },
  {
    caption: '分析',
    english: 'Analysis',
    image: 'fenxi',
    groups: [
      group(
        '分析工具',
        'Analysis Tools',
        `
        10401 | 季节性周期 | Seasonality | JJX
        10402 | 价差分析 | Spread | JCFX
        10403 | 套利分析 | Arbitrage | TLFX
        10404 | 相关性分析 | Correlation | XGX
        10405 | 波动率分析 | Volatility | BDLFX
        10406 | 回归分析 | Regression | HGFX
        10407 | 期权定价计算器 | Option Calculator | QQJSQ
        10408 | 波动率曲面 | Volatility Surface | BDLQM
        10605 | 相似K线 | Similar K-Lines | XSKX
        10703 | 自定义指数 | Custom Index | ZDYZS
        `,
      ),
      {
        caption: '深度资料',
        english: 'Research',
        entries: researchPages.map((row) => ({
          ...row,
          code: row.command,
          command: '2001',
          parameter: `{$webserver}/research/?theme={$skin}&user={$userid}#/thematic/${researchKinds[row.command]}/{$gilcode}/{$nodeid}`,
        })),
      },
    ],
  },
  {
    caption: '工具',
    english: 'Tool',
    image: 'gongju',
    groups: [
      group(
        '系统',
        'System',
        `
        2 | 系统设置 | Settings | XTSZ
        10602 | 板块管理 | Watch-list Groups | BKGL
        10604 | 关于 | About | GUANYU
        `,
      ),
      {
        caption: '服务',
        english: 'Service',
        entries: [
          { command: '10606', caption: 'Excel插件', english: 'Excel Add-in', hotKey: 'EXCEL' },
          { command: '2003', caption: '即时通讯', english: 'Messages', hotKey: 'JSTX' },
          { command: '2011', caption: '用户反馈', english: 'Feedback', hotKey: 'YHFK' },
        ].map((row) => ({
          ...row,
          parameter: `{$webserver}/page/${row.command}?token={$user.token}`,
        })),
      },
    ],
  },
]

/** Functions that no menu shows. */
export const webHome: MenuRow = {
  command: '2010',
  caption: '首页',
  english: 'Home',
  hotKey: '',
  code: 'SYWEB0001',
  parameter: '{$webserver}/home?theme={$skin}&user={$userid}',
}

export const homeEditors: MenuRow[] = [
  {
    command: '2001',
    caption: '自定义首页',
    english: 'Home Editor',
    hotKey: '',
    code: 'KWNTPRDA0001',
    parameter: '{$webserver}/custom-home/#/homeList',
  },
  {
    command: '2001',
    caption: '场景菜单',
    english: 'Scene Menus',
    hotKey: '',
    code: 'SJBCJCD0001',
    parameter: '{$webserver}/custom-home/#/scene-menu',
  },
]

/** The rights to see bond and stock data. */
export const dataRights: MenuRow[] = [
  { command: 'DATA', caption: '债券数据权限', english: 'Bond Data', hotKey: '', code: 'DATA5001' },
  { command: 'DATA', caption: '股票数据权限', english: 'Stock Data', hotKey: '', code: 'DATA5002' },
]
