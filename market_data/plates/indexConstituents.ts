import type { DataBrowserReply } from '@/contract/server'
import type { IndexConstituent, SecurityInfo } from '@/contract/services/market'
import { hkIndexPlateId } from '@/dictionaries/codes/plates'
import { queryInAddress } from '../requests/quote'
import { codeTableModal, loadedPlates } from './codeTable'
import { queryPlates } from './queries'
import { type ReportRow, toIndexConstituent } from './records'

type Constituent = SecurityInfo | IndexConstituent

/** Indices that the vendor keeps in two plates. */
const pairs = [
  [1405006, 1110002010057],
  [1405007, 1110002010015],
]

/** The families of the second index company lie below this plate. */
const SECOND_INDEX_COMPANY = 1110005

async function ofHongKongIndex(plateId: number): Promise<Constituent[]> {
  const [plate] = await codeTableModal.getPlateInfoById(plateId)
  if (!plate) return []
  const number = plate.sectornum as number
  const plates = pairs.find((pair) => pair.includes(number)) ?? [number]
  const lists: SecurityInfo[] = []
  for (const id of plates) lists.push(...(await codeTableModal.getPlateProductsById(id)))
  return lists
}

async function fromReport(gilcode: string): Promise<Constituent[]> {
  const reply = (await queryInAddress({
    ApiName: 'Index.F9.Component_Compare.IndexComponentReport',
    WriteType: 'json2',
    GilCode: gilcode,
    Compress: 'false',
  })) as unknown as DataBrowserReply<ReportRow>
  return reply.code === '200' ? reply.data.rows.map(toIndexConstituent) : []
}

async function ofNamedPlate(name: string | undefined): Promise<Constituent[]> {
  const query = { ParentCode: [SECOND_INDEX_COMPANY], Recursive: true }
  const plates = loadedPlates() ?? (await queryPlates('SectorTree', query))
  const isBelow = (parent: number | '') => String(parent).startsWith(String(SECOND_INDEX_COMPANY))
  const plate = plates.find(
    ({ prod_name, parentsectornum }) => prod_name === name && isBelow(parentsectornum),
  )
  return plate ? codeTableModal.getPlateProductsById(plate.sectornum as number) : []
}

async function ofBlock(key: string): Promise<Constituent[]> {
  const blockCode = key.slice(0, Math.max(0, key.lastIndexOf('.'))) || key
  const [plate] = await codeTableModal.getSectorByBlockcode(blockCode)
  return plate ? codeTableModal.getPlateProductsById(plate.sectornum as number) : []
}

async function findConstituents(key: string): Promise<Constituent[]> {
  const plateId = hkIndexPlateId[key]
  if (plateId) return ofHongKongIndex(plateId)
  const [security] = await codeTableModal.getSecurityByHsCode(key)
  if (!security) return ofBlock(key)
  if (/\.(SH|SZ|CSI)$/.test(security.gilcode)) return fromReport(security.gilcode)
  return security.gilcode.endsWith('.CNI') ? ofNamedPlate(security.prod_name) : []
}

/** The securities in an index, each once. */
export async function getIndexConstituentStock(key: string): Promise<Constituent[]> {
  const found = await findConstituents(key)
  if (!found[0]?.secuid) return found
  const seen = new Set<unknown>()
  return found.filter(({ secuid }) => !seen.has(secuid) && seen.add(secuid))
}
