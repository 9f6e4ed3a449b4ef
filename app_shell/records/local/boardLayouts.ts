import { storage } from '../../storage/pageStorage'
import type { BoardFieldLayout, LayoutStore } from '../boardLayouts'
import { storedList } from './stored'

const STORED_AS = 'quote.board.header'

type StoredLayout = BoardFieldLayout & { category: { value: string[] } }

const layouts = () => storedList<StoredLayout>(STORED_AS) ?? []
const nameOf = ({ category }: StoredLayout) => String(category?.value)
const without = (name?: string) => layouts().filter((layout) => nameOf(layout) !== name)

/** The board layouts of a build without the user-record service: each is known by its categories. */
export const localLayouts: LayoutStore = {
  read: async () =>
    layouts().map((layout) => ({ id: nameOf(layout), name: nameOf(layout), value: layout })),
  async write(name, layout, id) {
    await storage.keep(STORED_AS, [
      ...without(id),
      { category: { value: name.split(',') }, ...layout },
    ])
    return name
  },
  delete: (id) => storage.keep(STORED_AS, without(id)),
}
