/*
 * Answers questions about plates, a tree whose branches are linked by parent numbers. One query
 * walks the tree, one looks plates up by number or block code, and one searches by word; they
 * share plateRow for the shape of their rows. The query for components returns the securities
 * inside the chosen plates instead.
 */
import { searchKeys } from '@/dictionaries/identity/searchKeys'
import { list, text, type Params } from '../http/call'
import { plates, type Plate } from '../market/universe/plateTree'
import type { QuoteSource } from '../quote/source'
import { fitOf } from './fit'
import { initialsOf, securityRow } from './securities'

/** A plate as the sector tables write it; numbers travel as text. */
export function plateRow(source: QuoteSource, plate: Plate) {
  const { id, parent, name, category, block = '' } = plate
  // A block "AB.CD" splits into blockcode "AB" and hsmarket "CD". Without a dot the index is -1,
  // so blockcode is empty and hsmarket takes the whole text.
  const dot = block.lastIndexOf('.')
  return {
    category,
    platecode: String(id),
    code: String(id),
    platename: name,
    name,
    blockcode: block.slice(0, Math.max(0, dot)),
    hsmarket: block.slice(dot + 1),
    crossmarket: block ? 1 : 2,
    chispelling: initialsOf([name])[0],
    hascomponents: source.market.universe.all.some(plate.includes) ? 1 : 0,
    parentplatecode: String(parent),
  }
}

interface Filter {
  FilterType: string
  Condition?: { Field?: string; Value?: string }
}

/** Leaves out, or keeps alone, the plates whose field has one of the values. */
function passes(row: Record<string, unknown>, filters: Filter[]): boolean {
  return filters.every(({ FilterType, Condition }) => {
    if (!Condition?.Field || !Condition.Value) return true
    // The values are parted by blanks and compared whole and as text: "12 15" lists platecode "12"
    // but not "1".
    const isListed = Condition.Value.split(' ').includes(String(row[Condition.Field.toLowerCase()]))
    return FilterType === 'not' ? !isListed : isListed
  })
}

const below = (ids: number[]): Plate[] => {
  const children = plates.filter(({ parent }) => ids.includes(parent))
  // Goes down level by level and ends at a level without children, so the parent links must not
  // form a circle.
  return children.length ? [...children, ...below(children.map(({ id }) => id))] : []
}

export function sectorTree(source: QuoteSource, query: Params): object[] {
  const ids = list(query, 'ParentCode').map(Number)
  const isWhole = text(query, 'Recursive') === 'true'
  const found = isWhole ? below(ids) : plates.filter(({ parent }) => ids.includes(parent))
  const filters = (query.Filters ?? []) as Filter[]
  // Filters name members of the finished row, so the rows must be built first.
  return found.map((plate) => plateRow(source, plate)).filter((row) => passes(row, filters))
}

export function sectorInfo(source: QuoteSource, query: Params): object[] {
  const ids = new Set(list(query, 'PlateCode'))
  const blocks = new Set(list(query, 'BlockCode'))
  return plates
    .filter(
      ({ id, block }) => ids.has(String(id)) || blocks.has(block?.replace(/\.[^.]+$/, '') ?? ''),
    )
    .map((plate) => plateRow(source, plate))
}

export function sectorComponents(source: QuoteSource, query: Params): object[] {
  const ids = new Set(list(query, 'ParentCode'))
  // The set gives a security that belongs to several of the plates a single row.
  const members = new Set(
    plates
      .filter(({ id }) => ids.has(String(id)))
      .flatMap((plate) => [...source.sectors.membersOfPlate(plate)]),
  )
  return Array.from(members, securityRow)
}

/** Plates by a part of their name or of its initials, however its characters are read; those that fit best come first. */
export function searchPlates(source: QuoteSource, query: Params): object[] {
  const word = text(query, 'KeyWord').toUpperCase()
  if (!word) return []
  // Runs parallel to plates, so the index below must be that of the unfiltered list.
  const spellings = searchKeys(plates.map(({ name }) => name))
  return plates
    .map((plate, index) => {
      const texts = [plate.name, ...spellings[index]!].map((one) => one.toUpperCase())
      return { plate, fit: fitOf(texts, word) }
    })
    .filter(({ fit }) => fit)
    .sort((a, b) => b.fit - a.fit)
    .map(({ plate }) => plateRow(source, plate))
}
