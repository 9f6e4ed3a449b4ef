interface Graph {
  getModuleInfo(id: string): { importedIds: string[]; dynamicallyImportedIds: string[] } | null
}

function reachedFrom(graph: Graph, entry: string, isLazyToo: boolean) {
  const reached = new Set([entry])
  for (const id of reached) {
    const { importedIds = [], dynamicallyImportedIds = [] } = graph.getModuleInfo(id) ?? {}
    for (const next of importedIds) reached.add(next)
    if (isLazyToo) for (const next of dynamicallyImportedIds) reached.add(next)
  }
  return reached
}

/**
 * Names the chunks of what the first window loads before it paints. Left to itself the bundler cuts that into a hundred
 * files, one for each mix of views that share it, and every file is a trip to the main process. Here only the other
 * pages divide it: none gets a module that it never imports, and none at its start one that it imports later.
 */
export function startChunks(first: string, others: string[]) {
  let sets: Set<string>[] | undefined
  return (id: string, graph: Graph) => {
    sets ??= [
      reachedFrom(graph, first, false),
      ...others.flatMap((page) => [
        reachedFrom(graph, page, false),
        reachedFrom(graph, page, true),
      ]),
    ]
    const users = sets.map((set) => Number(set.has(id)))
    const isEntry = id.replace(/\.\w+$/, '.html') === first
    return users[0] && !isEntry ? `start-${parseInt(users.join(''), 2).toString(36)}` : null
  }
}
