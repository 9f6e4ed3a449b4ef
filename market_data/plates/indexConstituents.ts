/*
 * Finds the securities in an index, trying one source after another by what is known of its key. A
 * fixed Hong Kong plate comes first, then the security behind the key, whose vendor code leads to
 * a report or to a plate of the same name; a key without a security is read as a block. The
 * look-ups come in as a parameter, so either code table can supply them.
 */
import type { DataBrowserReply } from '@/contract/server'
import type {
  DataBrowserQuery,
  IndexConstituent,
  PlateInfo,
  PlateLookups,
  SecurityInfo,
} from '@/contract/services/market'
import {
  hkIndexPlateId,
  membersReport,
  pairedIndexPlates,
  SECOND_INDEX_COMPANY,
} from '@/dictionaries/codes/plates'
import { queryInAddress } from '../requests/quote'
import { queryPlates } from './queries'
import { type ReportRow, toIndexConstituent } from './records'

type Constituent = SecurityInfo | IndexConstituent

/** The look-ups of the code table, and its plates once it has loaded them. */
type CodeTable = PlateLookups & { loadedPlates?: PlateInfo[] }

async function ofHongKongIndex(table: CodeTable, plateId: number): Promise<Constituent[]> {
  const [plate] = await table.getPlateInfoById(plateId)
  if (!plate) return []
  const number = plate.sectornum as number
  // An index in a pair brings the constituents of both plates, whichever of the two was asked for;
  // one without a pair stands alone.
  const plates = pairedIndexPlates.find((pair) => pair.includes(number)) ?? [number]
  const lists: SecurityInfo[] = []
  for (const id of plates) lists.push(...(await table.getPlateProductsById(id)))
  return lists
}

export async function fromReport(query: DataBrowserQuery): Promise<Constituent[]> {
  const reply = (await queryInAddress(query)) as unknown as DataBrowserReply<ReportRow>
  // A reply with any other code gives an empty list instead of an error.
  return reply.code === '200' ? reply.data.rows.map(toIndexConstituent) : []
}

async function ofNamedPlate(table: CodeTable, name: string | undefined): Promise<Constituent[]> {
  const query = { ParentCode: [SECOND_INDEX_COMPANY], Recursive: true }
  // The loaded plates spare a recursive query.
  const plates = table.loadedPlates ?? (await queryPlates('SectorTree', query))
  // Compares the numbers as text, so a parent counts when its number begins with that of the
  // company's plate.
  const isBelow = (parent: number | string) =>
    String(parent).startsWith(String(SECOND_INDEX_COMPANY))
  const plate = plates.find(
    ({ prod_name, parentsectornum }) => prod_name === name && isBelow(parentsectornum),
  )
  return plate ? table.getPlateProductsById(plate.sectornum as number) : []
}

async function ofBlock(table: CodeTable, key: string): Promise<Constituent[]> {
  // Cuts off the market after the last dot: X1.VEPUHS gives X1. A key without a dot would give an
  // empty text, and is used whole.
  const blockCode = key.slice(0, Math.max(0, key.lastIndexOf('.'))) || key
  const [plate] = await table.getSectorByBlockcode(blockCode)
  return plate ? table.getPlateProductsById(plate.sectornum as number) : []
}

async function findConstituents(table: CodeTable, key: string): Promise<Constituent[]> {
  const plateId = hkIndexPlateId[key]
  if (plateId) return ofHongKongIndex(table, plateId)
  const [security] = await table.getSecurityByHsCode(key)
  if (!security) return ofBlock(table, key)
  const report = membersReport(security.gilcode)
  if (report) return fromReport(report)
  return security.gilcode.endsWith('.CNI') ? ofNamedPlate(table, security.prod_name) : []
}

/** The securities in an index, each once. */
export async function getIndexConstituentStock(
  table: CodeTable,
  key: string,
): Promise<Constituent[]> {
  const found = await findConstituents(table, key)
  // Rows without a secuid would all count as the same undefined, and the filter would keep just
  // one of them. The first row speaks for the list.
  if (!found[0]?.secuid) return found
  const seen = new Set<unknown>()
  // The set returned by add is truthy, so a new secuid is noted and kept in one step.
  return found.filter(({ secuid }) => !seen.has(secuid) && seen.add(secuid))
}
