import { codesOf } from './codesOf'

/** What a market code such as "XSHG.MRI" stands for. */
type CodeTest = (marketCode?: string) => boolean

const ofCategory = (...categories: number[]): CodeTest => {
  const codes = codesOf(...categories)
  return (marketCode) => codes.has(marketCode ?? '')
}

export const IsHSIndex = ofCategory(6000, 6090)
export const IsHKIndex = ofCategory(6010)
export const IsGlobalIndex = ofCategory(6020)
export const IsPlateIndexCode = ofCategory(6030)
export const IsIndexCode = ofCategory(6000, 6010, 6020, 6030, 6090)
export const isHushenIndex: CodeTest = (code) => code === 'XSHG.MRI' || code === 'XSHE.MRI'
