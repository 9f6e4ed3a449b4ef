import { FONT_FAMILY } from '@/chart_engine/style/defaults'

/** A line as its screen names it, beside the chart. */
export interface PictureLine {
  name?: string
  /** A style variable. */
  color: string
}

/** The measures of the legend, in CSS pixels. */
const LEGEND = { height: 24, gap: 16, fontSize: 12 }

/** Drops characters from the end of a text until it fits. */
function fitted(pen: CanvasRenderingContext2D, text: string, room: number): string {
  if (room <= 0 || pen.measureText(text).width <= room) return text
  let rest = text
  while (rest.length > 1 && pen.measureText(`${rest}…`).width > room) rest = rest.slice(0, -1)
  return `${rest}…`
}

/** Where the text of a toolbar's range belongs, in pixels of the canvas; nothing when there is none to be seen. */
function rangeLabelOf(canvas: HTMLCanvasElement, toolbar?: HTMLElement) {
  const button = toolbar?.querySelector('[data-role=range-toggle]')
  const text = button?.textContent.trim()
  if (!toolbar || !button || !text) return undefined
  const chart = canvas.getBoundingClientRect()
  const band = toolbar.getBoundingClientRect()
  const line = button.getBoundingClientRect()
  if (!chart.width || !line.width) return undefined
  const scale = canvas.width / chart.width
  const { color, fontStyle, fontWeight, fontSize, fontFamily, paddingRight } =
    getComputedStyle(button)
  const inset = (parseFloat(paddingRight) || 0) * scale
  return {
    text,
    color,
    font: `${fontStyle} ${fontWeight} ${parseFloat(fontSize) * scale}px ${fontFamily}`,
    right: (band.right - chart.left) * scale - inset,
    room: band.width * scale - inset,
    top: (line.top - chart.top) * scale,
    height: line.height * scale,
  }
}

/** A chart as a PNG, which grows upwards for the dates that its toolbar names and the lines that its screen names. */
export function pictureOfChart(
  canvas: HTMLCanvasElement,
  background: string,
  toolbar?: HTMLElement,
  lines: readonly PictureLine[] = [],
): Promise<Blob> {
  const label = rangeLabelOf(canvas, toolbar)
  const scale = canvas.width / canvas.clientWidth
  const legendHeight = lines.length ? LEGEND.height * scale : 0
  const extraTop = Math.ceil(Math.max(legendHeight, -(label?.top ?? 0)))
  const picture = document.createElement('canvas')
  picture.width = canvas.width
  picture.height = canvas.height + extraTop
  const pen = picture.getContext('2d')!
  pen.fillStyle = background
  pen.fillRect(0, 0, picture.width, picture.height)
  pen.drawImage(canvas, 0, extraTop)
  if (label) {
    const { text, color, font, right, room, top, height } = label
    Object.assign(pen, { font, fillStyle: color, textAlign: 'right', textBaseline: 'middle' })
    pen.fillText(fitted(pen, text, room), right, extraTop + top + height / 2)
  }
  if (legendHeight) {
    const style = getComputedStyle(canvas)
    const font = `${LEGEND.fontSize * scale}px ${FONT_FAMILY}`
    Object.assign(pen, { font, textAlign: 'left', textBaseline: 'middle' })
    let left = LEGEND.gap * scale
    for (const { name = '', color } of lines) {
      pen.fillStyle = style.getPropertyValue(color).trim()
      pen.fillText(name, left, legendHeight / 2)
      left += pen.measureText(name).width + LEGEND.gap * scale
    }
  }
  return new Promise((resolve, reject) =>
    picture.toBlob((png) => (png ? resolve(png) : reject(new Error('无法生成图片'))), 'image/png'),
  )
}
