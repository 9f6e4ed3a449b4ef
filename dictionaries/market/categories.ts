import { words } from '../words'

/**
 * A kind of market and its market codes: the market alone ("XSHG") or the market and a type within it
 * ("XSHG.ESA.M").
 */
export interface MarketCategory {
  category: number
  marketCodes: readonly string[]
}

const chineseFutures = words(`
  CCFX CCFX.FF.INDEX.ZZ1000 CCFX.FF.INDEX.ZZ500 CCFX.FF.INDEX.SZ50 CCFX.FF.INDEX.HS300
  CCFX.FF.DEBT.TS CCFX.FF.DEBT XSGE XSGE.FC.WIRE XSGE.FC.SILVER XSGE.FC.RUBBER XSGE.FC.REBAR
  XSGE.FC.PULP XSGE.FC.PITCH XSGE.FC.NiSn XSGE.FC.METAL XSGE.FC.GOLD XSGE.FC.FUEL XSGE.FC.COIL
  XDCE XDCE.FC.STARCH XDCE.FC.SLAB XDCE.FC.RR XDCE.FC.PG XDCE.FC.PETR XDCE.FC.PALM
  XDCE.FC.INRU XDCE.FC.FB XDCE.FC.EGG XDCE.FC.EG XDCE.FC.CORN XDCE.FC.COKE XDCE.FC.COAL
  XDCE.FC.BOIL XDCE.FC.BEAN XDCE.FC.LH XZCE XZCE.FC.WHEAT XZCE.FC.UR XZCE.FC.SUGAR
  XZCE.FC.STEAMCOAL XZCE.FC.RICE XZCE.FC.RAPOIL XZCE.FC.PTA XZCE.FC.METAL XZCE.FC.MEAL
  XZCE.FC.MA XZCE.FC.GLASS XZCE.FC.COTTON XZCE.FC.CJ XZCE.FC.AP XINE XINE.FC.OIL XINE.FC.NR
  XINE.FC.LU XINE.FC.BC SHGE SHGE.FC.METAL XGFE XGFE.FC.SI XGFE.FC.LC
`)

/** A market code may stand in several categories: the first one that holds it is its category. */
export const marketCategories: readonly MarketCategory[] = [
  // Shanghai stock market
  { category: 1010, marketCodes: words('XSHG XSHG.N XSHG.M XSHG.KSH XSHG.ESB XSHG.ESA.M XSHG.ER') },
  // Shenzhen stock market
  {
    category: 1020,
    marketCodes: words(`
      XSHE XSHE.N XSHE.M XSHE.ESB XSHE.ESA.SMSE XSHE.ESA.M XSHE.ESA.GEM
    `),
  },
  // Hong Kong stocks and the Stock Connect markets
  {
    category: 1030,
    marketCodes: words(`
      XHKG-SS XHKG-SS.GME XHKG-SS.ES XHKG-SZ XHKG-SZ.ES XHKG-I XHKG-M XHKG-M.ES XHKG-G
      XHKG-G.ES XHKG-N XHKG-N.ES XHKG-E XHKG-E.TR
    `),
  },
  // Hong Kong warrants, callable bull/bear contracts and DM
  {
    category: 1040,
    marketCodes: words(`
      XHKG-M.RW.EW.CALL XHKG-M.RW.DW.PUT XHKG-M.RW.DW.CALL XHKG-M.RW.CBBC.CALL
      XHKG-M.RW.CBBC.PUT XHKG-M.DM
    `),
  },
  // US stock markets
  {
    category: 1050,
    marketCodes: words(`
      XNAS XNAS.R XNAS.NS XNAS.M XNAS.EUT XNAS.EUF XNAS.ETN XNAS.ES XNAS.D XNAS.ADS XASE
      XASE.R XASE.M XASE.EUT XASE.EUF XASE.ETN XASE.ES XASE.ADS XNYS XNYS.R XNYS.M
      XNYS.EUT XNYS.EUF XNYS.ETN XNYS.ES XNYS.ADS
    `),
  },
  // National equities exchange
  { category: 1060, marketCodes: words('NEEQ.ZSZR NEEQ.LXJJ NEEQ.LWTS NEEQ.JJZR NEEQ.ER') },
  // Chinese futures
  { category: 2000, marketCodes: chineseFutures },
  // Futures indices of the CCI market, CFFEX family
  {
    category: 2010,
    marketCodes: words(`
      CCI CCI.CFFEX CCI.CFFEX.RI CCI.CFI CCI.CFPI CCI.SECTOR CCI.CHEMI CCI.CCIFM1FI CCI.CCIFM2FI
      CCI.CCIFM3FI
    `),
  },
  // Futures indices of the CCI market, CITICS family
  { category: 2020, marketCodes: words('CCI CCI.CITICS.RI') },
  // Chinese futures, second list
  { category: 2030, marketCodes: chineseFutures.filter((code) => code !== 'XGFE.FC.LC') },
  // Exchange arbitrage contracts
  {
    category: 2050,
    marketCodes: words(`
      XZCC XZCC.FC.SPD.ZC XZCC.FC.SPD.WH XZCC.FC.SPD.UR XZCC.FC.SPD.SR XZCC.FC.SPD.SM
      XZCC.FC.SPD.SF XZCC.FC.SPD.SA XZCC.FC.SPD.RS XZCC.FC.SPD.RM XZCC.FC.SPD.RI
      XZCC.FC.SPD.PTA XZCC.FC.SPD.PM XZCC.FC.SPD.PK XZCC.FC.SPD.PF XZCC.FC.SPD.OI
      XZCC.FC.SPD.MA XZCC.FC.SPD.LR XZCC.FC.SPD.JR XZCC.FC.SPD.FG XZCC.FC.SPD.CY
      XZCC.FC.SPD.CJ XZCC.FC.SPD.CF XZCC.FC.SPD.AP XZCC.FC.IPS.TA.PF XZCC.FC.IPS.SF.SM
      XZCC.FC.IPS.FG.SA XZCC.FC.IPS.CF.CY XDCC XDCC.FC.SPC.Y.P XDCC.FC.SPC.L.V
      XDCC.FC.SPC.C.CS XDCC.FC.SPC.B.M XDCC.FC.SPC.A.M XDCC.FC.SP.Y XDCC.FC.SP.V
      XDCC.FC.SP.RR XDCC.FC.SP.PP XDCC.FC.SP.PG XDCC.FC.SP.P XDCC.FC.SP.M XDCC.FC.SP.L
      XDCC.FC.SP.JM XDCC.FC.SP.JD XDCC.FC.SP.J XDCC.FC.SP.I XDCC.FC.SP.FB XDCC.FC.SP.EG
      XDCC.FC.SP.EB XDCC.FC.SP.CS XDCC.FC.SP.C XDCC.FC.SP.BB XDCC.FC.SP.B XDCC.FC.SP.A
    `),
  },
  // Custom arbitrage series
  {
    category: 2060,
    marketCodes: words(`
      TQRM-DIS TQRM-DIS.ZSD_ZNCC TQRM-DIS.NID_NICC TQRM-DIS.SI_AGCC TQRM-DIS.GC_AUCC
      TQRM-DIS.CL_SCCC TQRM-DIS.CAD_CUCC TQRM-DIS.BRN_SCCC TQRM-IPS TQRM-IPS.AU_AGCC
      TQRM-IPS.CS_CCC TQRM-IPS.FG_SACC TQRM-IPS.HC_RBCC TQRM-IPS.J_ICC TQRM-IPS.J_JMCC
      TQRM-IPS.M_RMCC TQRM-IPS.MA_EGCC TQRM-IPS.OI_RMCC TQRM-IPS.PP_LCC TQRM-IPS.PP_MACC
      TQRM-IPS.RB_ICC TQRM-IPS.T_TF TQRM-IPS.TA_EGCC TQRM-IPS.Y_MCC TQRM-IPS.Y_PCC
      TQRM-SPD TQRM-SPD.S_IHCC TQRM-SPD.S_IFCC TQRM-SPD.S_ICCC TQRM-SPD.RUCC TQRM-SPD.RBCC
      TQRM-SPD.M_IHCC TQRM-SPD.M_IFCC TQRM-SPD.M_ICCC TQRM-SPD.HCCC TQRM-SPD.FUCC
      TQRM-SPD.BUCC
    `),
  },
  // Futures indices of the CCI market, CCCCI family
  { category: 2070, marketCodes: words('CCI CCI.CCCCI') },
  // International futures
  {
    category: 2080,
    marketCodes: words(`
      XCBT XCBT.FC.KE XCBT.FC.MYM XCBT.FC.XC XCBT.FC.XK XCBT.FC.XW XCBT.FC.ZC XCBT.FC.ZL
      XCBT.FC.ZM XCBT.FC.ZO XCBT.FC.ZR XCBT.FC.ZS XCBT.FC.ZW XCBT.FC.TN XCBT.FC.UB
      XCBT.FC.YM XCBT.FC.ZB XCBT.FC.ZF XCBT.FC.ZN XCBT.FC.ZQ XCBT.FC.ZT XLME XLME.FC.AG.S
      XLME.FC.AG.Q XLME.FC.AU.S XLME.FC.AU.Q XLME.FC.AA.S XLME.FC.AH.S XLME.FC.AH.Q
      XLME.FC.AH.O XLME.FC.AH.R XLME.FC.AH.I XLME.FC.CA.S XLME.FC.CA.R XLME.FC.CA.Q
      XLME.FC.CA.O XLME.FC.CA.I XLME.FC.CO.S XLME.FC.CO.R XLME.FC.CO.Q XLME.FC.CO.O
      XLME.FC.CO.I XLME.FC.NA.S XLME.FC.NA.R XLME.FC.NA.Q XLME.FC.NA.O XLME.FC.NA.I
      XLME.FC.NI.S XLME.FC.PB.S XLME.FC.PB.R XLME.FC.PB.Q XLME.FC.PB.O XLME.FC.PB.I
      XLME.FC.SN.S XLME.FC.ZS.S XLME.FC.ZS.R XLME.FC.ZS.Q XLME.FC.ZS.O XLME.FC.ZS.I
      XLME.FC.SN.R XLME.FC.SN.Q XLME.FC.SN.O XLME.FC.SN.I XLME.FC.NI.R XLME.FC.NI.Q
      XLME.FC.NI.O XLME.FC.NI.I XLME.FC.AA.R XLME.FC.AA.Q XLME.FC.AA.O XLME.FC.AA.I XCEC
      XCEC.FC.GC XCEC.FC.MGC XCEC.FC.QI XCEC.FC.QO XCEC.FC.SGC XCEC.FC.SGU XCEC.FC.SI
      XCEC.FC.ALI XCEC.FC.HG XCEC.FC.QC XCEC.FC.ZNC XNYM XNYM.FC.PA XNYM.FC.PL XNYM.FC.BZ
      XNYM.FC.CL XNYM.FC.HO XNYM.FC.NG XNYM.FC.QG XNYM.FC.QM XNYM.FC.RB CMES CMES.FC.6A
      CMES.FC.6B CMES.FC.6C CMES.FC.6E CMES.FC.6J CMES.FC.6M CMES.FC.6N CMES.FC.6S
      CMES.FC.EMD CMES.FC.ES CMES.FC.GE CMES.FC.GF CMES.FC.GLB CMES.FC.HE CMES.FC.LE
      CMES.FC.M2K CMES.FC.MES CMES.FC.MNQ CMES.FC.MPC CMES.FC.NIY CMES.FC.NKD CMES.FC.NQ
      CMES.FC.RTY CMES.FC.SON CMES.FC.SR1 CMES.FC.SR3 ICEE ICEE.FC.AFR ICEE.FC.ATW
      ICEE.FC.BRN ICEE.FC.G ICEE.FC.WBS ICEE.FC.UHO ICEE.FC.UHU ICEE.FC.C ICEE.FC.RC
      ICEE.FC.W ICEU ICEU.FC.YG ICEU.FC.YI ICEU.FC.CC ICEU.FC.CT ICEU.FC.OJ ICEU.FC.RS
      ICEU.FC.SB ICEU.FC.KC ICEU.FC.DX ICEU.FC.FNG
    `),
  },
  // Share, ETF and index options
  {
    category: 3010,
    marketCodes: words(`
      XSHO XSHO.O.ETF XSZO XSZO.O.ETF CCFX-O CCFX-O.O.MO CCFX-O.O.IO CCFX-O.O.HO
    `),
  },
  // Commodity options
  {
    category: 3020,
    marketCodes: words(`
      XSGE-O XSGE-O.O.ZN XSGE-O.O.RU XSGE-O.O.RB XSGE-O.O.CU XSGE-O.O.AU XSGE-O.O.AL
      XSGE-O.O.AG XDCE-O XDCE-O.O.Y XDCE-O.O.V XDCE-O.O.PP XDCE-O.O.PG XDCE-O.O.P
      XDCE-O.O.M XDCE-O.O.L XDCE-O.O.I XDCE-O.O.EG XDCE-O.O.EB XDCE-O.O.C XDCE-O.O.B
      XDCE-O.O.A XZCE-O XZCE-O.O.ZC XZCE-O.O.TA XZCE-O.O.SR XZCE-O.O.RM XZCE-O.O.PK
      XZCE-O.O.OI XZCE-O.O.MA XZCE-O.O.CF XDCC XDCC.F.M XZCC XZCC.F.M XGFE-O XGFE-O.O.SI
      XINE-O XINE-O.O.SC
    `),
  },
  // Exchange funds
  {
    category: 4000,
    marketCodes: words(`
      XSHG.EU XSHG.EM.SF XSHG.EM.LOF XSHE.EU XSHE.EM.SF XSHE.EM.LOF XSHE.EM.CEF
    `),
  },
  // ETFs
  { category: 4010, marketCodes: words('XSHG.EM.ETF XSHE.EM.ETF') },
  // Hong Kong funds
  { category: 4020, marketCodes: words('XHKG-M.TR.ETF XHKG-M.TR.REIT XHKG-M.TR') },
  // REITs
  { category: 4030, marketCodes: words('XSHG.CB.RET XSHE.CB.RET') },
  // Exchange bonds and repos
  {
    category: 5000,
    marketCodes: words(`
      XSHG.D XSHG.D.REPO XSHG.D.GBF XSHG.D.CPF XSHG.D.CBF XSHG.DB.REPO XSHG.DB.GBF
      XSHG.DB.CPF XSHG.DB.CCF XSHG.DB.CBF XSHE.D XSHE.D.GBF XSHE.D.CPF XSHE.D.CBF
      XSHE.D.REPO XSHE.DB.REPO XSHE.DB.GBF XSHE.DB.CPF XSHE.DB.CCF XSHE.DB.CBF BJSE
      BJSE.D.CPF
    `),
  },
  // Hong Kong bonds
  {
    category: 5010,
    marketCodes: words(`
      XHKG-M.DB XHKG-M.DB.HKMAE XHKG-M.DB.SARGOV XHKG-M.DB.M.HKD XHKG-M.DB.M.CNY
      XHKG-M.DB.PRCGOV
    `),
  },
  // Beijing exchange convertible bonds
  { category: 5020, marketCodes: words('NEEQ.D.CCF.BJ') },
  // Shanghai and Shenzhen convertible bonds
  { category: 5030, marketCodes: words('XSHG.D.CCF XSHE.D.CCF') },
  // Shanghai, Shenzhen, Shenwan, CNI and NEEQ indices
  {
    category: 6000,
    marketCodes: words(`
      XSHG.MRI XSHE.MRI SWI SWI.MRI.SW CNI CNI.MRI.SZSE NEEQ.MRI
    `),
  },
  // Hong Kong indices
  { category: 6010, marketCodes: words('XHKG-I.MRI VEPUHK VEPUHK.ZZZSHY VEPUHK.HSHY VEPUHK.ZSCF') },
  // Global indices
  {
    category: 6020,
    marketCodes: words(`
      GL-AMER.AMER GL-SAPI.SAPI GL-LEUM.LEUM GL-GSPTSE.GSPTSE GL-USDIND.USDIND
      RDNQUSD.MRI.USD GL-IBEX.IBEX GL-RUSA.RUSA GL-LDUN.LDUN GL-GDAXI.GDAXI GL-AEX.AEX
      GL-ATX.ATX GL-BFX.BFX GL-FCHI.FCHI GL-MIB.MIB GL-SSMI.SSMI GL-OMXSPI.OMXSPI
      GL-HKHS.HKHS GL-TWII.TWII GL-N225.N225 GL-INDO.INDO GL-MUBA.MUBA GL-KLSE.KLSE
      GL-KS11.KS11 GL-NZLD.NZLD GL-AUST.AUST GL-TOPIX.TOPIX GL-THLD.THLD
    `),
  },
  // Plate (sector) indices
  {
    category: 6030,
    marketCodes: words(`
      XBHS XBHS.ZS XBHS.ZJHHY XBHS.HY XBHS.GN XBHS.DY VEPUHS.SWHY2014 VEPUHS.GN VEPUHS.DY
      VEPUHS.ZJHHY2012 VEPUHS.SC VEPUHS.ZXHY VEPUHS.ZZZSHY2016B VEPUHS.HY VEPUHS.JYDY
      VEPUHS.M VEPUHS.ZJHHY2012ZBPL VEPUHS.ZSCF
    `),
  },
  // In-house commodity price indices
  {
    category: 6050,
    marketCodes: words(`
      DRAQ-I DRAQ-I.SOFT.GOODS DRAQ-I.PETROLEUM DRAQ-I.OILS DRAQ-I.NOBLE.METAL
      DRAQ-I.GRAIN DRAQ-I.COMMODITY.INDEX DRAQ-I.COLOR.METAL DRAQ-I.CHEMICAL
      DRAQ-I.BUILDING.MATERIAL DRAQ-I.BLACK.METAL DRAQ-I.AGRICULTURAL
    `),
  },
  // Futures-exchange commodity indices
  { category: 6060, marketCodes: words('XSGE-I.MRI XZCE-I.MRI XDCE-I.MRI') },
  // In-house new indices
  { category: 6070, marketCodes: words('BELKO BELKO.SH') },
  // CSI day-end indices
  {
    category: 6080,
    marketCodes: words(`
      CSIAP CSIAP.MRI.AP CSICN CSICN.MRI.STOCK CSICN.MRI.NEE CSICN.MRI.FUTURES
      CSICN.MRI.FUND CSICN.MRI.BOND CSIG CSIG.MRI.OTHER CSIG.MRI.GLB
    `),
  },
  // CSI indices
  {
    category: 6090,
    marketCodes: words(`
      CSI CSI.MRI.SZSE CSI.MRI.SSE CSI.MRI.OTHER CSI.MRI.HS CSI.MRI.HK CSI.MRI.GLB
      CSI.MRI.AP
    `),
  },
  // CFETS foreign exchange
  {
    category: 7000,
    marketCodes: words(`
      FXCFES.UFI FXCFES.SSR FXCFES.SFR FXCFES.FWRC FXCFES.FWQC FXCFES.FWL FXCFES.FWCSL
      FXCFES.FVL FXCFES.FSRJ FXCFES.FSRC FXCFES.FSQX FXCFES.FSQC FXCFES.FOVL FXCFES.FORX
      FXCFES.FOQX FXCFES.FODL FXCFES.FFSQX FXCFES.FFSQC FXCFES.FDR FXCFES.FDAS FXCFES.FDA
      FXCFES.FC FXCFES.BRS FXCFES.FFWRX
    `),
  },
  // FX forwards
  { category: 7010, marketCodes: words('FXCFES.FFRX') },
  // FX swaps
  { category: 7020, marketCodes: words('FXCFES.FWRX FXCFES.FWQX') },
  // Central parity rates
  { category: 7030, marketCodes: words('FXCFES.RBD') },
  // International FX quotes of the in-house quote source
  {
    category: 7040,
    marketCodes: words(`
      RDNQ.GFSQ RDNQ.FWQ RDNQ.FSQ RDNQAS.GFSQ RDNQAS.FWQ RDNQAS.FSQ RDNQEU.GFSQ RDNQEU.FWQ
      RDNQEU.FSQ RDNQNA.GFSQ RDNQNA.FWQ RDNQNA.FSQ
    `),
  },
  // RMB exchange-rate index
  { category: 7050, marketCodes: words('FXCFES.RMBI') },
  // RMB spot
  { category: 7060, marketCodes: words('FXCFES.FSRH') },
  // Cross-currency spot
  { category: 7070, marketCodes: words('FXCFES.FSRX') },
  // The CFETS FX market as a whole
  { category: 7080, marketCodes: words('FXCFES') },
  // Interbank bond indices
  { category: 8000, marketCodes: words('BONDCFES BONDCFES.BNPJI BONDCFES.BNPQI BONDCFES.BCBI') },
  // Interbank bonds
  { category: 8010, marketCodes: words('BONDCFES.FBR BONDCFES.FBCR') },
  // Money-market rates
  {
    category: 8020,
    marketCodes: words('MMCFES.CBSA MMCFES.CBR MMCFES.CBRD MMCFES.CLRQ MMCFES.SOC'),
  },
  // Interbank repo and lending
  {
    category: 8030,
    marketCodes: words(`
      MMCFES.CPR MMCFES.CCD MMCFES.OR MMCFES.CRSR BONDCFES.FBLR
    `),
  },
  // Interbank bond forwards
  { category: 8040, marketCodes: words('BONDCFES.FBSR BONDCFES.FBFR BONDCFES.FBSS') },
  // Over-the-counter funds
  { category: 9000, marketCodes: words('OF') },
  // CFETS gold
  {
    category: 13000,
    marketCodes: words(`
      AUCFES AUCFES.GWRX AUCFES.GWQX AUCFES.GSRX AUCFES.GSQX AUCFES.GBD
    `),
  },
  // CFETS gold forwards
  { category: 13010, marketCodes: words('AUCFES.GFRX') },
  // No market has it yet
  { category: 13020, marketCodes: [] },
]
