const partsOf = (root: HTMLElement) => [root, ...root.querySelectorAll<HTMLElement>('*')]

/**
 * Lays a copy of an element over it, canvases and scrolled parts as they are, so that nobody sees what becomes of the
 * element meanwhile. Answers what takes the copy away and scrolls the element back.
 */
export function coverWithCopy(element: HTMLElement): () => void {
  const copy = element.cloneNode(true) as HTMLElement
  const [parts, copies] = [partsOf(element), partsOf(copy)]
  const scrolled = parts.flatMap(({ scrollLeft, scrollTop }, index) =>
    scrollLeft || scrollTop ? [{ index, left: scrollLeft, top: scrollTop }] : [],
  )
  const scroll = (all: HTMLElement[]) =>
    scrolled.forEach(({ index, left, top }) =>
      all[index]!.scrollTo({ left, top, behavior: 'instant' }),
    )

  for (const [index, part] of parts.entries())
    if (part instanceof HTMLCanvasElement && part.width && part.height)
      (copies[index] as HTMLCanvasElement).getContext('2d')!.drawImage(part, 0, 0)

  Object.assign(copy.style, {
    position: 'absolute',
    zIndex: '1',
    boxSizing: 'border-box',
    margin: '0',
    left: `${element.offsetLeft}px`,
    top: `${element.offsetTop}px`,
    width: `${element.offsetWidth}px`,
    height: `${element.offsetHeight}px`,
    // Panels let what lies behind them through.
    background: 'var(--common-bg-color)',
  })
  element.after(copy)
  scroll(copies)

  return () => {
    copy.remove()
    scroll(parts)
  }
}
