export interface Watch {
  /** How often an element with figures got another name, by its kind. */
  renamings: Record<string, number>
  faults: string[]
}

/** Watches the view in front for an old figure under a new name. It runs in the page, and so uses nothing from outside. */
export function watchForOldFigures(): Watch {
  /** Tables paint eight times a second. Looks are counted, not time: a page that stalls is no fault. */
  const BETWEEN_LOOKS = 100
  const LOOKS_TO_CATCH_UP = 6
  /** Two securities may agree in one figure by chance. */
  const FEWEST_FIGURES = 2

  const PANELS = '.prices, .order-book, dl, ol, table, [role=table]'
  /** Elements with figures, each with what names it, and with the parts that load on their own. */
  const NAMED = [
    { kind: '.chart-title', name: 'h2' },
    { kind: '.simple-list li', name: '.code' },
    // The board of indices beside the panels is the same for many securities.
    {
      kind: '.quote-page aside',
      name: '.stock-title strong',
      parts: `:is(${PANELS}):not(.quote-board-table *)`,
    },
    { kind: '.bond-screen', name: '.bond-name strong', parts: PANELS },
    { kind: '.detail-view', name: '.code-info .name', parts: `.code-info, ${PANELS}` },
  ]
  /** A bond's days to maturity change over night, a tenor names its row. */
  const NAMING = /代码|名称|简称|货币对|品种|(?<!剩余)期限/

  interface Reading {
    kind: string
    /** The position among elements of the same kind: they come and go. */
    position: string
    /** A row may have a code, a name and a term. */
    names: string[]
    figures: string[]
  }

  const textOf = (element?: Element | null) => element?.textContent!.trim() ?? ''
  const inSight = (root: Element, selector: string) =>
    [...root.querySelectorAll(selector)].filter((element) => element.checkVisibility())

  /** Dates, times and round numbers are the same for many securities. */
  function figuresOf(root: Element) {
    const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
    const figures: string[] = []
    while (walker.nextNode()) {
      const text = walker.currentNode.textContent!.trim()
      const isFigure =
        /^[-+]?[\d,]+(\.\d+)?(%|BP|万|亿|万亿)?$/.test(text) && !/^20\d{6}$/.test(text)
      if (isFigure && /[1-9]\d+[1-9]/.test(text.replace(/\D/g, ''))) figures.push(text)
    }
    return figures
  }

  function readRows(table: Element, tableIndex: number): Reading[] {
    const headers = [...table.querySelectorAll('[role=columnheader], thead th')]
    const isNaming = (column: number) => NAMING.test(textOf(headers[column]))
    return inSight(table, '[role=rowgroup] [role=row], tbody tr').map((row, index) => {
      const cells = [...row.children]
      const named = cells.filter((_, column) => isNaming(column))
      // Without such columns the first cell names its row, unless it only counts.
      if (!named.length && !/^\d*$/.test(textOf(cells[0]))) named.push(cells[0]!)
      return {
        kind: 'row',
        position: `${tableIndex}.${index}`,
        names: named.map(textOf),
        figures: cells.filter((_, column) => column && !isNaming(column)).flatMap(figuresOf),
      }
    })
  }

  const read = (view: Element): Reading[] => [
    ...inSight(view, 'table, [role=table]').flatMap(readRows),
    ...NAMED.flatMap(({ kind, name, parts }) =>
      (view.matches(kind) ? [view] : inSight(view, kind)).flatMap((element, index) =>
        (parts ? inSight(element, parts) : [element]).map((part, partIndex) => ({
          kind,
          position: `${index}.${partIndex} ${part.classList[0] ?? part.localName}`,
          names: [textOf(element.querySelector(name))],
          figures: figuresOf(part),
        })),
      ),
    ),
  ]

  const isName = (text = '') => /[^-]/.test(text)
  /** A main contract has the figures of the one that it stands for. */
  const isMainOf = (name: string, other: string) =>
    name.endsWith('主力合约') && other.startsWith(name.replace('主力合约', ''))
  const areAlike = (one: string, other: string) =>
    one === other || isMainOf(one, other) || isMainOf(other, one)
  /** A name that only arrives is no new one. */
  const isAnother = (now: Reading, last: Reading) =>
    now.names.some(
      (name, i) => isName(name) && isName(last.names[i]) && !areAlike(name, last.names[i]!),
    )

  const watch: Watch = { renamings: {}, faults: [] }
  const known = new Map<string, { reading: Reading; before?: Reading; looks: number }>()

  function judge(code: string, now: Reading) {
    const key = `${code} ${now.kind} ${now.position}`
    const last = known.get(key)
    const isRenamed =
      last && isAnother(now, last.reading) && last.reading.figures.length >= FEWEST_FIGURES
    if (isRenamed) watch.renamings[now.kind] = (watch.renamings[now.kind] ?? 0) + 1

    const before = isRenamed ? last.reading : last?.before
    const kept = now.figures.filter((figure) => before?.figures.includes(figure))
    const isOld = new Set(kept).size >= FEWEST_FIGURES && kept.length > now.figures.length / 2
    const looks = isOld && !isRenamed ? last!.looks + 1 : 0
    if (looks === LOOKS_TO_CATCH_UP)
      watch.faults.push(
        `${key}: "${now.names}" has ${kept.slice(0, 4).join(' ')} of "${before!.names}"`,
      )
    known.set(key, { reading: now, before: isOld ? before : undefined, looks })
  }

  setInterval(() => {
    for (const view of inSight(document.body, '[role=tabpanel][data-code]'))
      for (const reading of read(view))
        if (reading.names.some(isName)) judge(view.getAttribute('data-code')!, reading)
  }, BETWEEN_LOOKS)
  return watch
}
