import { marketCategories } from './categories'

/** All market codes of some categories; a code may stand in several. */
export const codesOf = (...categories: number[]): ReadonlySet<string> =>
  new Set(
    marketCategories
      .filter(({ category }) => categories.includes(category))
      .flatMap(({ marketCodes }) => marketCodes),
  )

/** "CAD.3M.S.XLME" → "XLME": the code itself may hold dots. */
export const marketOfKey = (key: string) => key.slice(key.lastIndexOf('.') + 1)
