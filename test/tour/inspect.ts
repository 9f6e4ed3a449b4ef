export interface Inspection {
  /** What a user would miss, each time with its panel. */
  faults: string[]
  /** Tables and canvases in sight. */
  figures: number
  /** Tables and canvases that show something, and lists with a number. */
  filled: number
}

/** Looks for what a user would miss in a view. It runs in the page, and so uses nothing from outside. */
export function inspect(view: Element, excused: string[]): Inspection {
  const BROKEN = /NaN|undefined|2147479278/
  const WITHOUT_DATA = /加载中|正在加载|加载失败|未能加载|暂无数据/
  /** Columns that hold digits without any quote. The row number has no caption. */
  const NAMING = /^(序号|恢复)?$|代码|名称|简称/

  const faults = new Set<string>()
  const isInSight = (element: Element) => element.checkVisibility()
  const counts = (element: Element) =>
    isInSight(element) && !excused.some((each) => element.closest(each))
  const all = <T extends Element>(selector: string) =>
    [...view.querySelectorAll<T>(selector)].filter(counts)

  function fault(element: Element, text: string) {
    const named = element.closest('section[aria-label]')
    const panel =
      named && named !== view
        ? named.ariaLabel
        : `.${element.parentElement!.closest('[class]')?.classList[0]}`
    faults.add(`${panel}: ${text}`)
  }

  function textsOf(root: Element) {
    const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
    const texts: [Element, string][] = []
    for (let node = walker.nextNode(); node; node = walker.nextNode())
      if (node.textContent!.trim() && isInSight(node.parentElement!))
        texts.push([node.parentElement!, node.textContent!])
    return texts
  }

  function hasNumber(table: Element) {
    const HEADERS = '[role=columnheader], th'
    const naming = [...table.querySelectorAll(HEADERS)]
      .filter((header) => NAMING.test(header.textContent!.trim()))
      .map((header) => header.getBoundingClientRect())
    return textsOf(table).some(([cell, text]) => {
      if (!/\d/.test(text) || cell.closest(HEADERS)) return false
      const { x, width } = cell.getBoundingClientRect()
      return !naming.some(({ left, right }) => left <= x + width / 2 && x + width / 2 <= right)
    })
  }

  function isDrawn(canvas: HTMLCanvasElement) {
    const { width, height } = canvas
    if (!width || !height || !canvas.checkVisibility({ opacityProperty: true })) return false
    const copy = new OffscreenCanvas(width, height).getContext('2d')!
    copy.drawImage(canvas, 0, 0)
    const pixels = new Uint32Array(copy.getImageData(0, 0, width, height).data.buffer)
    return pixels.some((pixel) => pixel !== pixels[0])
  }

  const texts = textsOf(view)
  if (!texts.length) faults.add('the view shows nothing')
  for (const [element, text] of texts)
    if (BROKEN.test(text) || (WITHOUT_DATA.test(text) && counts(element)))
      fault(element, `says "${text.trim()}"`)
  for (const state of all<HTMLElement>('[data-load-state]'))
    fault(state, `stays ${state.dataset.loadState}`)

  const tables = all('table, [role=table], [role=grid]')
  const bare = tables.filter((table) => !hasNumber(table))
  for (const table of bare) fault(table, 'a table has no number')

  // A chart may have layers with nothing on them.
  const charts = new Set(all('canvas').map((canvas) => canvas.parentElement!))
  const blank = [...charts].filter((chart) => ![...chart.querySelectorAll('canvas')].some(isDrawn))
  for (const chart of blank) fault(chart, 'a canvas is blank')

  const figures = tables.length + charts.size
  const lists = all('[role=listbox]').filter(hasNumber)
  const filled = figures - bare.length - blank.length + lists.length
  return { faults: [...faults], figures, filled }
}
