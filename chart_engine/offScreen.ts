/**
 * A canvas that stands in no document. It is given the page's language, by which the browser chooses
 * fonts: without it the same text would look and measure differently than on screen.
 */
export function offScreenCanvas(): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.lang = document.documentElement.lang
  return canvas
}
