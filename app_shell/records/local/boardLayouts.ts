/*
 * Keeps all layouts as one list under a single page storage key. Each write replaces the list,
 * then shows it to whoever loaded last.
 */
import { storage } from '../../storage/pageStorage'
import type { BoardFieldLayout, LayoutStore } from '../boardLayouts'
import { storedList } from './stored'

const STORED_AS = 'quote.board.header'

type StoredLayout = BoardFieldLayout & { category: { value: string[] } }

const layouts = () => storedList<StoredLayout>(STORED_AS) ?? []
/**
 * The text of an array is joined by commas: ['1010', '1020'] gives "1010,1020".
 */
const nameOf = ({ category }: StoredLayout) => String(category?.value)

let tell: Parameters<LayoutStore['load']>[0] = () => {}
const show = () => tell(layouts().map((layout) => ({ name: nameOf(layout), value: layout })))

async function write(list: StoredLayout[]) {
  await storage.keep(STORED_AS, list)
  show()
}

/** The board layouts of a build without the user-record service: each is known by its categories. */
export const localLayouts: LayoutStore = {
  async load(tellWith) {
    tell = tellWith
    show()
  },
  // One shared category is enough to replace an old layout, whereas delete needs the whole name.
  write: (category, name, layout) =>
    write([
      ...layouts().filter((old) => !nameOf(old).split(',').includes(category)),
      { category: { value: name.split(',') }, ...layout },
    ]),
  delete: (name) => write(layouts().filter((layout) => nameOf(layout) !== name)),
}
