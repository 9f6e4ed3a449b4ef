import type { IntegratedChartProps } from '@/components/quotes/charts/panel/integratedChart'
import type { LiveColumn } from '@/components/quotes/live_table/columns'
import type { MatrixColumn } from '@/components/quotes/live_table/matrix'
import type { ListedSecurity } from '@/components/quotes/shared/listedSecurity'
import type { Choice } from '@/dictionaries/choices'
import type { OptionMarket } from '@/dictionaries/options/markets'

/** What the user picks above a matrix. */
export interface OptionChoices {
  variety?: Choice
  /** Only where the columns are swap tenors. */
  skew?: Choice
  model?: Choice<number>
}

/** All that tells one screen of over-the-counter options from the others. */
export interface OptionScreenDescription {
  market: OptionMarket
  title: string
  /** In the log. */
  logName: string
  varietyLabel?: string
  /** By name or value; without it, the first. */
  usualVariety?: string
  /** Another variety begins with the first cell, not with the selected one. */
  startsOver?: boolean
  /** The groups of a quote are volatility models, of which the user picks one. */
  hasModels?: boolean
  storage: {
    key: string
    /** Where the stored record keeps each choice. Without them the key holds the variety alone. */
    members?: Partial<Record<keyof OptionChoices, string>>
    /** The skew is kept as its text. */
    isSkewText?: boolean
  }
  /** The quotes are the interbank market's, and the title tells their date. */
  isInterbank?: boolean
  /** A notice tells of missing rights; without it, the padlock stands alone. */
  tellsOfRights?: boolean

  /** The column of a strike or a swap tenor, with the group of the chosen model. */
  columnOf: (column: Choice, model?: number) => MatrixColumn
  /** A column in front that tells more of the first one's securities, and is not selected. */
  leadingColumn?: MatrixColumn
  /** In the title of a column's curve; without it, its name. */
  captionOf?: (column: Choice) => string
  /** A column's point on the curve of a row; without it, its value. */
  pointOf?: (column: Choice) => string
  headerHeight?: number
  /** The securities of the selected column, beside the matrix. */
  sideTable?: { title: string; columns: LiveColumn<ListedSecurity>[] }

  /** In per cent, at first. */
  tableHeight: number
  featureType: number
  /** What the panes have beyond the usual. */
  leftPane?: IntegratedChartProps
  rightPane?: IntegratedChartProps
  /** The left pane's title does not say "波动率". */
  isLeftTitleBare?: boolean
}
