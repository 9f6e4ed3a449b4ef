import type { PriceBar } from '../../types/bars'
import type { ScriptValue } from '../functions/define'

/** What a custom step learns of the chart that its script runs on. */
export interface CustomContext {
  Name: string
  Symbol: string
  Period: number
  Right: number
  KData: readonly PriceBar[]
}

export interface CustomVariable {
  /** Fetches what the variable needs, then calls `Success`. */
  Download?: (context: CustomContext & { Success: () => void }) => void
  Read?: (context: CustomContext) => ScriptValue
}

export interface CustomFunction {
  Download?: (
    context: CustomContext & {
      Args: (number | string)[]
      ThrowError: (message: string) => never
      Success: () => void
    },
  ) => void
  Invoke?: (
    context: CustomContext & { Args: ScriptValue[]; ThrowError: (message: string) => never },
  ) => ScriptValue
}

/** Names that a host adds to the script language. */
export const customVariables = new Map<string, CustomVariable>()
export const customFunctions = new Map<string, CustomFunction>()
