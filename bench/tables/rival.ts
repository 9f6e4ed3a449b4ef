// @ts-ignore: a package of this folder alone, which the checks of the terminal do without.
import { AllCommunityModule, createGrid, ModuleRegistry } from 'ag-grid-community'

ModuleRegistry.registerModules([AllCommunityModule])

export const colourOf = (change: number) =>
  change > 0 ? 'increase' : change < 0 ? 'decrease' : 'flat'

/** The grid that a user would pick instead, with rows as high as ours. */
export function openRival<Row>(host: HTMLElement, options: Parameters<typeof createGrid<Row>>[1]) {
  const grid = createGrid<Row>(host, { rowHeight: 26, ...options })
  const update = new Map<number, Row>()
  return {
    grid,
    put: (id: number, row: Row) => void update.set(id, row),
    /** The grid's own way for many changes: merged, and applied as often as ours. */
    apply() {
      grid.applyTransactionAsync({ update: [...update.values()] })
      update.clear()
    },
  }
}
