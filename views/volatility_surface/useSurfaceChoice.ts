/*
 * Turns one stored record into the market, variety, tenor, kind and model in force, and loads the
 * lists they are picked from. The market leads to its varieties, the variety to its axes and the
 * axes to the swap tenors, so a change at the top runs down the chain. Choices are written only to
 * the record, and the computed values follow from it.
 */
import { computed } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'
import { useLoad } from '@/components/common/load/useLoad'
import { offered, type Choice } from '@/dictionaries/choices'
import { optionAxes, optionVarieties } from '@/market_data/requests/optionBlocks'
import { marketList, modelList, type SurfaceMarket } from './markets'
import { exchangeVarieties } from './optionChain'

export type SurfaceChoice = ReturnType<typeof useSurfaceChoice>

type Chosen = Partial<
  Record<
    'currentMarket' | 'currentVariety' | 'currentSelect' | 'currentVolatility' | 'currentModel',
    Choice<unknown>
  >
>

/** What the user has chosen for the surface, and the lists that each choice leads to. */
export function useSurfaceChoice() {
  const stored = useStored<Chosen>('volatilitySelect', {})
  const market = computed(() => offered(marketList, stored.value.currentMarket)!)
  const kind = computed(() => offered(market.value.kinds, stored.value.currentVolatility)!)
  const model = computed(() => offered(modelList, stored.value.currentModel)!)

  const varieties = useLoad(
    () => market.value.value,
    (value) => {
      const { options } = market.value
      return options ? optionVarieties(options) : exchangeVarieties(Number(value))
    },
  )
  const variety = computed(() => offered(varieties.data.value, stored.value.currentVariety))

  const axes = useLoad(
    () => variety.value,
    async (chosen) => {
      // The empty lists matter: useSurface waits for axes before it looks for securities, and an
      // object without strikes lets it go on where undefined would hold it back.
      const { options } = market.value
      return options ? optionAxes(options, chosen) : { strikes: [], swapTenors: [] }
    },
  )
  const swapTenor = computed(() => offered(axes.data.value?.swapTenors, stored.value.currentSelect))

  // Name and value alone are stored, so a market's other fields, such as its kinds and options,
  // stay out of the record.
  const entryOf = (item?: Choice<unknown>) => item && { name: item.name, value: item.value }

  // Writes all five values as they are in force now, with the change spread last so that it wins.
  function choose(change: Chosen) {
    stored.value = {
      currentMarket: entryOf(market.value),
      currentVariety: variety.value,
      currentSelect: swapTenor.value,
      currentVolatility: kind.value,
      currentModel: model.value,
      ...change,
    }
  }

  /** Keeps only the model: no other choice means the same in every market. */
  const chooseMarket = (chosen: SurfaceMarket) =>
    (stored.value = { currentMarket: entryOf(chosen), currentModel: model.value })

  return { market, varieties, variety, axes, swapTenor, kind, model, choose, chooseMarket }
}
