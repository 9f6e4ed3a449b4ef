import {
  type CodeTableFile,
  type CodeTableFileReply,
  type CodeTableName,
  codeTableNames,
} from '@/contract/services/codeTable'
import { list, text, type Params } from '../http/call'
import { keyOf, type Security } from '../market/security'
import { splitCode } from '../market/universe/draft'
import { plates } from '../market/universe/plateTree'
import type { QuoteSource } from '../quote/source'
import { plateRow } from '../reports/plates'
import { securityRow } from '../reports/securities'

type Rows = unknown[][]

/** What has changed at one time. */
type Revision = { FileDate: string } & Partial<Record<CodeTableName, Rows>>

function sectorValues(row: ReturnType<typeof plateRow>) {
  const { code, name, chispelling, parentplatecode, category, hascomponents } = row
  const block = [row.blockcode, row.hsmarket, row.crossmarket]
  return [+code, name, chispelling, +parentplatecode, category, hascomponents, ...block, false]
}

function securityValues(security: Security, isDeleted = false) {
  const row = securityRow(security)
  const names = [row.gilcode, row.secucode, row.secuabbr, row.chispelling]
  const categories = [row.secucategoryone, row.secucategorytwo]
  // These files name every security as its quotes do.
  const market = [row.exchangecode, security.market, keyOf(security)]
  return [+row.innercode, ...names, ...categories, ...market, ...categories, isDeleted]
}

const platesOf = (security: Security) =>
  plates.filter(({ includes }) => includes(security)).map(({ id }) => id)

/** New numbers lie above those of the market's own securities. */
const FIRST_NEW_ID = 9e12

/** The data browser's sectors and securities as the files of the code table, and the changes that a control makes. */
export function createCodeTable(source: QuoteSource) {
  const { universe } = source.market
  const listed = new Set(universe.all)
  const added = new Map<string, Security>()
  const revisions: Revision[] = []
  let revisedAt = 0
  let isDamaged = false

  function revise(changes: Omit<Revision, 'FileDate'>) {
    revisedAt = Math.max(Date.now(), revisedAt + 1)
    revisions.push({ ...changes, FileDate: new Date(revisedAt).toISOString() })
  }
  revise({})

  /** Reads the plates' own lists, which are kept: asking every plate for every security takes long. */
  function memberships(): Rows {
    const joined = new Map(Array.from(listed, (security) => [security, [] as number[]]))
    for (const plate of plates)
      for (const member of source.sectors.membersOfPlate(plate)) joined.get(member)?.push(plate.id)
    for (const security of added.values()) joined.get(security)?.push(...platesOf(security))
    return Array.from(joined, ([security, ids]) => [+security.id, ids, []])
  }

  const wholeTables: Record<CodeTableName, () => Rows> = {
    Sector: () => plates.map((plate) => sectorValues(plateRow(source, plate))),
    SecuSector: memberships,
    Security: () => Array.from(listed, (security) => securityValues(security)),
  }

  /** A date of another run tells nothing of what its asker has. */
  function fileOf(name: CodeTableName, since?: string): CodeTableFile {
    const known = revisions.findIndex(({ FileDate }) => FileDate === since)
    const attributes = { FileDate: revisions.at(-1)!.FileDate, IsPatch: String(known >= 0) }
    if (known < 0) return { name, attributes, rows: wholeTables[name]() }
    const changes = revisions.slice(known + 1).flatMap((revision) => revision[name] ?? [])
    // A reader writes before it deletes: of a security's changes the last one alone may come.
    return { name, attributes, rows: [...new Map(changes.map((row) => [row[0], row])).values()] }
  }

  function named(params: Params) {
    const key = text(params, 'code')
    const security = added.get(key) ?? universe.find(key)
    if (!security || !listed.has(security)) throw new Error(`no security ${key}`)
    return security
  }

  const actions: Record<string, (params: Params) => void> = {
    rename(params) {
      const security = named(params)
      security.name = text(params, 'name')
      revise({ Security: [securityValues(security)] })
    },
    /** The new security is like the first of its market, and has no quotes. */
    add(params) {
      const key = text(params, 'code')
      const { code, market } = splitCode(key)
      const [model] = universe.ofMarket(market)
      if (!model) throw new Error(`no market ${market}`)
      const id = String(FIRST_NEW_ID + revisions.length)
      const gilCode = model.gilCode.replace(model.code, code)
      const security = { ...model, id, code, gilCode, name: text(params, 'name') }
      listed.add(security)
      added.set(key, security)
      revise({ Security: [securityValues(security)], SecuSector: [[+id, platesOf(security), []]] })
    },
    remove(params) {
      const security = named(params)
      listed.delete(security)
      const SecuSector = [[+security.id, [], platesOf(security)]]
      revise({ Security: [securityValues(security, true)], SecuSector })
    },
    /** The next answer ends in a row that no table can hold. */
    damage: () => void (isDamaged = true),
  }

  return {
    answer(params: Params): CodeTableFileReply {
      const dates = list(params, 'FileDate')
      const data = list(params, 'FileName').flatMap((asked, index) =>
        codeTableNames.filter((name) => name === asked).map((name) => fileOf(name, dates[index])),
      )
      if (isDamaged) data.at(-1)?.rows.push(['damaged', false])
      isDamaged = false
      return { success: '1', header: { date: new Date().toISOString() }, data }
    },

    change(params: Params) {
      const action = text(params, 'action')
      if (!Object.hasOwn(actions, action))
        throw new Error(`no such action; there are ${Object.keys(actions).join(', ')}`)
      actions[action]!(params)
      return { FileDate: revisions.at(-1)!.FileDate }
    },
  }
}
