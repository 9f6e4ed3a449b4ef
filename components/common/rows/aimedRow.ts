interface Press<Row> {
  place?: number
  row?: Row
}

/** Ranks may change between the presses of a double-click: it means the row of the first. */
export function createAim<Row>() {
  let presses: Press<Row>[] = []
  return {
    press: (place?: number, row?: Row) => void (presses = [...presses.slice(-1), { place, row }]),
    /** Nothing where the first press was elsewhere, or only closed a menu. */
    row() {
      const [first, second] = presses
      return first?.place === second?.place ? first?.row : undefined
    },
  }
}
