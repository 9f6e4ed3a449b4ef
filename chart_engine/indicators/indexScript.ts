import type { IndicatorDefinition, IndicatorParameters } from '../types/indicator'
import { mainDefinitions } from './definitions/main'
import { marketDefinitions } from './definitions/market'
import { momentumDefinitions } from './definitions/momentum'
import { trendDefinitions } from './definitions/trend'
import { volumeDefinitions } from './definitions/volume'

const definitions = {
  ...mainDefinitions,
  ...volumeDefinitions,
  ...marketDefinitions,
  ...trendDefinitions,
  ...momentumDefinitions,
}

/** What the engine has a script for. */
export type IndicatorKey = keyof typeof definitions

/** Definitions that a host added; they come before the system's own. */
const customDefinitions = new Map<string, IndicatorDefinition>()

type ParameterOwner = { CustomIndexParamsData?: ReadonlyMap<string, IndicatorParameters> }

/** The table of indicators, by key. Whoever asks for one gets a record of their own. */
export class IndexScript {
  readonly DataMap = new Map(
    Object.entries(definitions).map(([key, definition]) => [
      key,
      (): IndicatorDefinition => ({ ...structuredClone(definition), ID: key }),
    ]),
  )

  /** Registers definitions; the key of each is its `ID` or, without one, its name. */
  static AddIndex(list: readonly IndicatorDefinition[]) {
    for (const definition of list)
      customDefinitions.set(definition.ID ?? definition.Name, definition)
  }

  /** A definition with the parameters that the user chose on this chart; null for an unknown key. */
  Get(key: string, container?: ParameterOwner): IndicatorDefinition | null {
    const custom = customDefinitions.get(key)
    if (custom) return custom
    const definition = this.DataMap.get(key)?.()
    if (!definition) return null
    const chosen = container?.CustomIndexParamsData?.get(key)
    if (chosen) {
      definition.Args = chosen.Arguments.map((argument) => ({ ...argument }))
      definition.LineStyleTable = chosen.LineStyleTable
    }
    return definition
  }
}
