import type { MarketDetailData, MarketProduct, TablePiece } from '@/contract/services/fin'

/** Securities in a piece: its text is short enough for a single message, and read in a few milliseconds. */
const LENGTH = 1_500

function toPiece(products: readonly MarketProduct[]): TablePiece {
  const [first] = products
  const piece: TablePiece = { length: products.length, shared: {}, columns: {} }
  for (const name of new Set(products.flatMap(Object.keys))) {
    const isShared = products.every((product) => product[name] === first![name])
    if (isShared) piece.shared[name] = first![name]
    else piece.columns[name] = products.map((product) => product[name] ?? null)
  }
  return piece
}

/** Divides the table of a market; only the first piece says more than its securities. */
export function dividePieces({ products = [], ...table }: MarketDetailData): TablePiece[] {
  const pieces: TablePiece[] = [{ ...toPiece(products.slice(0, LENGTH)), table }]
  for (let from = LENGTH; from < products.length; from += LENGTH)
    pieces.push(toPiece(products.slice(from, from + LENGTH)))
  return pieces
}

/** Member by member: thousands of spread objects would take ten times as long. */
export function readPiece({ length, shared, columns }: TablePiece): MarketProduct[] {
  const products = Array.from({ length }, () => ({}) as MarketProduct)
  for (const name in shared) for (const product of products) product[name] = shared[name]
  for (const name in columns)
    columns[name]!.forEach((value, i) => {
      if (value !== null) products[i]![name] = value
    })
  return products
}
