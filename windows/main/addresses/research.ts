import { f9EntryList, type F9Entry } from '@/app_shell/functions/f9Entries'
import { mainContractOf } from '@/app_shell/functions/mainContract'
import { zuf } from '@/app_shell/zuf'

/** The current main contract of a kind of futures: its code and its name, joined by "-". */
async function getServerF9Params(pageCode: string): Promise<string> {
  const { data } = await zuf.api.fin.news.basicPanelInBody({
    ApiName: 'Futures.F9.Latest.Contract.Code',
    GilType: pageCode,
    WriteType: 'json2',
    Compress: 'false',
  })
  const contract = data.rows[0]?.a1
  if (!contract) throw new Error(`There is no main contract for ${pageCode}`)
  return String(contract)
}

const withMainContract = mainContractOf(getServerF9Params)

export type Researched = Pick<F9Entry, 'gilcode' | 'label'>

/** What a research function shows: its sample, unless a security is given; nothing for any other function. */
export async function getF9Config(functionCode?: string, subject?: Researched) {
  const entry = f9EntryList.find((candidate) => candidate.functionCode === functionCode)
  return entry && (subject ? { ...entry, ...subject } : withMainContract(entry))
}

const bondKinds = new Set(['BONDF9', 'BONDF9RateSecurities', 'BONDF9Convertible', 'ABSF9'])

/** One tab serves each kind of research page, and one all kinds of bonds. */
export const isSameKind = (one: string | undefined, other: string | undefined) =>
  !!one && !!other && (one === other || (bondKinds.has(one) && bondKinds.has(other)))

/** ".../thematic/JYF9/600000.SH/finance?x=1" → the kind, and the section that the reader has come to. */
export function readResearchAddress(address: string) {
  const [, kind, , nodeid] = /thematic\/([^/?]*)\/([^/?]*)(?:\/([^/?]+))?/.exec(address) ?? []
  return { kind, nodeid }
}

/** The same kind of page about the same security, in whichever section, skin or session. */
export function isSameResearch(one: string, other: string) {
  const [about, otherwise] = [one, other].map(
    (address) => /thematic\/[^/?]*\/[^/?]*/.exec(address)?.[0] ?? address,
  )
  return about === otherwise
}

/** What an embedded page says of the security that it wants to be read about. */
export interface ResearchWish {
  $hscode?: string
  $gilcode?: string
  $nodeid?: string
}

/** The security that a page names, in the terms of a research function; nothing when it names none. */
export async function findResearched({
  $hscode,
  $gilcode,
}: ResearchWish): Promise<Researched | undefined> {
  const { plate } = zuf.api.fin
  if ($gilcode) {
    const [found] = await plate.getSecurityByGilCode($gilcode)
    return { gilcode: $gilcode, label: found?.prod_name ?? '' }
  }
  if (!$hscode) return undefined
  const [found] = await plate.getGilcodeByHscode($hscode)
  if (!found) throw new Error(`There are no research pages on ${$hscode}`)
  return { gilcode: found.gilcode, label: `${found.prod_name} ` }
}
