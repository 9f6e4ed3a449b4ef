/** Money markets pay simple interest; what takes over a year earns interest on its interest. */
const isSimple = (years: number) => years <= 1

/** What one unit grows to at a rate in per cent. */
export const growthAt = (rate: number, years: number) =>
  isSimple(years) ? 1 + (rate / 100) * years : (1 + rate / 100) ** years

/** The rate in per cent at which one unit grows to so much. */
export const rateOfGrowth = (growth: number, years: number) =>
  (isSimple(years) ? (growth - 1) / years : growth ** (1 / years) - 1) * 100
