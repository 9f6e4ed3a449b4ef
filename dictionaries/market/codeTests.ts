import { codesOf } from './codesOf'
import { Category } from './productClasses'

/** What a market code such as "XSHG.MRI" stands for. */
type CodeTest = (marketCode?: string) => boolean

const ofCategory = (...categories: number[]): CodeTest => {
  const codes = codesOf(...categories)
  return (marketCode) => codes.has(marketCode ?? '')
}

export const IsHSIndex = ofCategory(Category.HomeIndex, Category.CsiIndex)
export const IsHKIndex = ofCategory(Category.HongKongIndex)
export const IsGlobalIndex = ofCategory(Category.GlobalIndex)
export const IsPlateIndexCode = ofCategory(Category.PlateIndex)
export const IsIndexCode = ofCategory(
  Category.HomeIndex,
  Category.HongKongIndex,
  Category.GlobalIndex,
  Category.PlateIndex,
  Category.CsiIndex,
)
export const isHushenIndex: CodeTest = (code) => code === 'XSHG.MRI' || code === 'XSHE.MRI'
