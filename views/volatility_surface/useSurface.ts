import { ref } from 'vue'
import { stateOfChain, useLoad } from '@/components/common/load/useLoad'
import { membersByTerm } from '@/market_data/requests/optionBlocks'
import { buildGrid } from './grid'
import { Model } from './markets'
import { fetchListed, loadChain } from './optionChain'
import { fetchQuoted, type FetchedSurface } from './surfaceQuotes'
import type { SurfaceChoice } from './useSurfaceChoice'

type Fetch = (kind: number | undefined, handle: AbortController) => Promise<FetchedSurface>

/** The grid of what is chosen. It is fetched for each choice and when the user asks; nothing is subscribed. */
export function useSurface(choice: SurfaceChoice) {
  const { market, varieties, variety, axes, swapTenor, kind, model } = choice

  /** A refresh is a subject of its own: if it fails, that shows, and no old surface passes for the new one. */
  const refreshes = ref(0)

  /** Finds the securities of a variety, which come and go with the days, and answers how to fetch their quotes. */
  const securities = useLoad(
    () =>
      variety.value &&
      axes.data.value && {
        chosen: variety.value,
        strikes: axes.data.value.strikes,
        tenor: swapTenor.value?.value,
        turn: refreshes.value,
      },
    async ({ chosen, strikes, tenor }, loading): Promise<Fetch> => {
      const { options } = market.value
      if (!options) {
        const chain = await loadChain(chosen.value, loading)
        return (_, handle) => fetchListed(chain, handle)
      }
      const blocks = strikes.map((strike) => options.blockOf(chosen, strike, tenor))
      const layout = { market: options, strikes, rows: await membersByTerm(blocks, loading) }
      return (group, handle) => fetchQuoted(layout, group, handle)
    },
  )

  const surface = useLoad(
    () => securities.data.value && { fetch: securities.data.value, group: kind.value.value },
    async ({ fetch, group }, handle) => {
      const { records, ...quotes } = await fetch(group, handle)
      return {
        // The gaps stay as this model fills them until the next fetch.
        grid: buildGrid(quotes, model.value.value === Model.Spline),
        stockDate: records.find(({ market_date, data_timestamp }) => market_date && data_timestamp),
      }
    },
    { isEmpty: ({ grid }) => !grid },
  )

  const { state, reload } = stateOfChain(varieties, axes, securities, surface)

  function refresh() {
    if (state.value === 'ready') refreshes.value++
    else if (state.value !== 'loading') void reload()
  }

  return { surface: surface.data, state, refresh }
}
