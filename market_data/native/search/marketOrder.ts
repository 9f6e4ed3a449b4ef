/*
 * Turns a market code into a sort rank by the listed beginning that fits it. The table of ranks is
 * split into single beginnings once, when the module loads, and sorted by length, so that
 * marketRank can take the first one that fits. Without that sort, CCFX could claim CCFX-O.O and
 * give it 17 instead of 19.
 */
import { words } from '@/dictionaries/words'

/**
 * The name stands on both sides of the dot: N225 becomes GL-N225.N225.
 */
const globalIndices = words(`
  AMER SAPI LEUM GSPTSE HKHS TWII N225 INDO MUBA KLSE KS11 NZLD AUST IBEX RUSA LDUN GDAXI AEX ATX
  BFX FCHI OMXSPI MIB SSMI
`).map((name) => `GL-${name}.${name}`)

const currencies = words(`
  UFI SSR SFR RMBI FWRC FWQC FWL FWCSL FVL FSRX FSRJ FSRH FSRC FSQX FSQC FOVL FORX FOQX FODL FFSQX
  FFSQC FDR FDAS FDA FC BRS FFRX FWRX FWQX RBD
`).map((type) => `FXCFES.${type}`)

/**
 * A short beginning takes what no longer one claims: XSHG.MRI gets 4, but XSHG.M.X falls to XSHG.M
 * and gets 13.
 */
const beginningsByRank = {
  0: 'shortcuts',
  1: 'XSHE.ESA.M XSHE.ESA.SMSE XSHE.ESA.GEM XSHG.ESA.M XSHG.KSH',
  2: 'XSHG.ESB XSHE.ESB',
  3: 'XHKG-M.NS XHKG-M.ES XHKG-G.ES XHKG-N.ES',
  4: 'XSHG.MRI',
  5: 'XSHE.MRI',
  6: 'CSI',
  7: 'GZZS',
  8: 'XHKG-I.MRI',
  9: 'XBHS',
  10: 'XSHG.EU XSHG.EM.LOF XSHG.EM.ETF XSHE.EM.SF XSHE.EM.ETF XSHE.EM.LOF XSHE.EM.CEF',
  11: 'XHKG-M.TR.REIT XHKG-M.TR.ETF XHKG-M.TR XHKG-E.TR',
  12: 'NEEQ',
  13: 'XSHG.ER XSHG.D XSHG.M XSHE.ER XSHE.D XSHE.M',
  14: 'BOND',
  15: `XHKG-M.RW.IW XHKG-M.RW.EW.CALL XHKG-M.RW.DW.PUT XHKG-M.RW.DW.CALL XHKG-M.RW.CBBC.PUT
       XHKG-M.RW.CBBC.CALL XHKG-M.RW XHKG-M.DM XHKG-M.DB.SARGOV XHKG-M.DB.PRCGOV XHKG-M.DB.M.HKD
       XHKG-M.DB.M.CNY XHKG-M.DB.HKMAE XHKG-M.DB XHKG-G.RW.EW.CALL`,
  16: 'XNAS XASE XNYS',
  17: 'CCFX',
  18: 'XSGE XDCE XZCE XINE',
  19: 'XSHO XSZO CCFX-O',
  20: 'XSGE-O XDCE-O XZCE-O XINE-O',
  22: globalIndices.join(' '),
  23: currencies.join(' '),
}

/**
 * Must stay above the highest rank in the table, so that unlisted markets come last.
 */
const UNLISTED = 25

/** The rank of what a market code begins with, the longest beginnings first. */
const marketOrder = Object.entries(beginningsByRank)
  .flatMap(([rank, beginnings]) => words(beginnings).map((key) => ({ key, rank: Number(rank) })))
  .sort((a, b) => b.key.length - a.key.length)

/** The lower rank comes first among equally good matches. */
export const marketRank = (marketCode: string) =>
  marketOrder.find(({ key }) => marketCode.startsWith(key))?.rank ?? UNLISTED
