import type { Storage } from '../storage'

/** A security as the code table writes it. */
interface Row {
  innercode: string
}

/** Remembers how securities were listed that somebody has asked for: a watch list holds their ids also when they have gone. */
export function createListings(storage: Storage) {
  const insert = storage.prepare('INSERT OR REPLACE INTO listing VALUES (?, ?)')
  const select = storage.prepare('SELECT listed FROM listing WHERE id = ?')
  const kept = new Set<string>()

  const write = storage.transaction((rows: readonly Row[]) => {
    for (const row of rows) insert.run(row.innercode, JSON.stringify(row))
  })

  return {
    keep(rows: readonly Row[]) {
      const fresh = rows.filter(({ innercode }) => !kept.has(innercode))
      if (!fresh.length) return
      write(fresh)
      for (const { innercode } of fresh) kept.add(innercode)
    },
    find(id: string): Row | undefined {
      const found = select.get(id) as { listed: string } | undefined
      return found && (JSON.parse(found.listed) as Row)
    },
  }
}

export type Listings = ReturnType<typeof createListings>
