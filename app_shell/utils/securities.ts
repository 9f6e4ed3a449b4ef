import type { StockCodeKey } from '@/contract/security'
import { indexStock } from '@/dictionaries/codes/indices'
import { identityOf, splitKey } from '@/dictionaries/identity/securities'
import { marketCategories } from '@/dictionaries/market/categories'
import { lookups, type PlateMember } from './lookups'

type Identity = Partial<StockCodeKey>

/** The market codes whose text holds a market: the market itself and all of its types. */
const marketCodesWith = (market: string) => [
  ...new Set(
    marketCategories.flatMap(({ marketCodes }) =>
      marketCodes.filter((code) => code.includes(market)),
    ),
  ),
]

/** What the page knows of a security by its key text; an empty record when it knows nothing. */
export function getSymbolSimpleDetail(key: string): Identity {
  const { prod_code, finance_mic } = splitKey(key)
  const marketCodes = finance_mic ? marketCodesWith(finance_mic) : []
  if (!marketCodes.length) return {}
  const isWanted = (product: Identity) => product.prod_code === prod_code
  return lookups().getProductList(marketCodes).find(isWanted) ?? indexStock.find(isWanted) ?? {}
}

type PlateKeys = number | string | readonly (number | string)[]

export interface PlateQuestion {
  /** "plate" asks for everything below the plates, "code" for their securities. */
  type: 'plate' | 'code'
  name?: PlateKeys
  id?: PlateKeys
}

export type PlateProduct = PlateMember & { hq_type_code: string }

/** The block codes of some plates and all that they hold. */
export async function getCodeTableList({ type, name, id }: PlateQuestion) {
  const { plate } = lookups()
  const [byName, byId] =
    type === 'plate'
      ? ([plate.getPlateAllChildByName, plate.getPlateAllChildById] as const)
      : ([plate.getPlateInfoProductsByName, plate.getPlateInfoProductsById] as const)
  const plates = await (name ? byName(name) : byId(id ?? []))
  return {
    marketCodes: plates.flatMap(({ blockcode }) => blockcode || []),
    productList: plates.flatMap(({ children = [] }) =>
      children.map(({ prod_code, finance_mic, prod_name, blockcode }): PlateProduct => ({
        prod_code,
        finance_mic,
        hq_type_code: '',
        prod_name,
        blockcode,
      })),
    ),
  }
}

/** Asks how many shares a lot of the security has. */
export async function pointerTranslateStock(key: string): Promise<number | undefined> {
  const answer = await lookups().getReal({ en_prod_code: key, fields: 'shares_per_hand' })
  return answer[key]?.shares_per_hand
}

function isIn(security: Identity, list?: { items: readonly Identity[] }) {
  const identity = identityOf(security)
  return !!list?.items.some((item) => identityOf(item) === identity)
}

/** Whether the security, or else the current one, is in the user's default list. */
export const getCurrStockOptional = (security: Identity = lookups().currentSecurity()) =>
  isIn(security, lookups().watchLists().default)

/** The lists that the user made. */
export const getOptionalGroups = () =>
  Object.entries(lookups().watchLists())
    .filter(([groupId]) => groupId !== 'default')
    .map(([groupId, { name }]) => ({ groupId, groupName: name }))

/** The watch lists that hold the security. */
export const getCodeExistGroups = (security: Identity) =>
  getOptionalGroups().filter(({ groupId }) => isIn(security, lookups().watchLists()[groupId]))
