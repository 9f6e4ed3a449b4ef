import { convertPY } from '@/app_shell/utils/initials'
import { zuf } from '@/app_shell/zuf'
import { doExchange } from '@/dictionaries/identity/doExchange'
import { keyOfListed, type ListedSecurity } from '../../shared/listedSecurity'

/** What finds a row in the board's list. */
export interface SearchEntry {
  prod_code: string
  prod_name: string
  /** The initials of the name, in all their readings. */
  chilspelling: string[]
  index: number
}

async function nameOf(entry: ListedSecurity, prefix: string) {
  const known = entry[`${prefix}prod_name`] as string | undefined
  return known || (await zuf.api.fin.cache.getProdDetail(keyOfListed(entry, prefix)!))?.prod_name
}

/** The entries for the board's search, in list order; a row that compares two securities is found by both. */
export async function searchEntries(
  list: readonly ListedSecurity[],
  comparePrefix?: string,
): Promise<SearchEntry[]> {
  const prefixes = comparePrefix ? ['', comparePrefix] : ['']
  const securities = list.flatMap((entry, index) =>
    prefixes
      .filter((prefix) => keyOfListed(entry, prefix))
      .map((prefix) => ({ entry, index, prefix })),
  )
  const names = await Promise.all(securities.map(({ entry, prefix }) => nameOf(entry, prefix)))
  const initials = await convertPY(names.map((name = '') => name))
  return securities.map(({ entry, index, prefix }, i) => ({
    prod_code: entry[`${prefix}prod_code`] as string,
    prod_name: names[i] ?? '',
    chilspelling: doExchange(initials[i]!) ?? [],
    index,
  }))
}
