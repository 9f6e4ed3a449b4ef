import { securities } from '@/dictionaries/codes/securities'
import { identityOf } from '@/dictionaries/identity/securities'
import { storage } from '../../storage/pageStorage'
import { boardFieldService } from '../boardLayouts'
import { DEFAULT_GROUP, type OptionalGroup, type Watched } from '../watchListGroups'
import type { WatchListService } from '../watchLists'
import { storedList } from './stored'

const STORED_AS = 'optional.data'

const firstGroup = (): OptionalGroup => ({
  items: [
    ...securities([
      ['000001.XSHG', '上证指数', 'MRI'],
      ['399001.XSHE', '深证成指', 'MRI'],
      ['HSI.XHKG-I', '恒生指数', 'MRI'],
      ['600519.XSHG', '贵州茅台', 'ESA.M'],
      ['000333.XSHE', '美的集团', 'ESA.M'],
      ['00700.XHKG-M', '腾讯控股', 'ES'],
    ]),
  ],
  name: DEFAULT_GROUP,
  id: DEFAULT_GROUP,
})

const groups = () => storedList<OptionalGroup>(STORED_AS) ?? [firstGroup()]

/** The store changes the groups that it is given. */
const copies = () => groups().map((group) => ({ ...group, items: group.items.map(toItem) }))

let tell: (groups: OptionalGroup[]) => void = () => {}

async function write(list: OptionalGroup[]) {
  await storage.keep(STORED_AS, list)
  tell(copies())
}

const change = (id: string, changes: (group: OptionalGroup) => Partial<OptionalGroup>) =>
  write(groups().map((group) => (group.id === id ? { ...group, ...changes(group) } : group)))

/** A row of a board brings its quotes along: only who it is belongs into the list. */
const toItem = ({ prod_code, finance_mic, hq_type_code, prod_name }: Watched): Watched => ({
  prod_code,
  finance_mic,
  hq_type_code,
  prod_name,
})

const eachOnce = (items: readonly Watched[]) => [
  ...new Map(items.map((item) => [identityOf(item), toItem(item)])).values(),
]

/** A list's id is its first name: its board's columns are filed under that, whatever it is called later. */
function freeId(name: string) {
  const taken = new Set(groups().map(({ id }) => id))
  let id = name
  for (let i = 2; taken.has(id); i++) id = `${name}#${i}`
  return id
}

/** The watch lists of a build without the user-record service. */
export const UserSectorLocal: WatchListService = {
  async load(show) {
    tell = show
    show(copies())
  },
  async add(name, items = []) {
    const id = freeId(name)
    await write([...groups(), { items: eachOnce(items), name, id }])
    return id
  },
  save: (id, edit, added = []) =>
    change(id, ({ items }) => ({ items: eachOnce(edit(items, added)) })),
  rename: (id, name) => change(id, () => ({ name })),
  sort: (ids) => write(groups().toSorted((a, b) => ids.indexOf(a.id) - ids.indexOf(b.id))),
  async remove(id) {
    await write(groups().filter((group) => group.id !== id))
    await boardFieldService.deleteSectorFields(id)
  },
}
