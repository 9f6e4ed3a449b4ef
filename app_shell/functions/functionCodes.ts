/** The functions that the code itself opens or treats apart. */
export const HOME_PAGE = '2010'
export const WEB_PAGE = '2001'
export const WATCH_LIST = '10101'
export const QUOTE_BOARD = '10200'
export const MULTIPLE_SECURITIES = '10105'
export const SIMILAR_KLINES = '10605'
