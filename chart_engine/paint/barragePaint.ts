import type { ExtensionPaint } from '../container/redarorContainer'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import type { Barrage, ChartBorder, Pen } from '../types'
import { textWidth } from './textWidth'

interface Flying extends Barrage {
  row: number
  left: number
  right: number
}

/** Canvas pixels of a remark's way in one picture, and its distance from the one before it. */
const STEP = 1.5
const GAP = 20

/** Remarks that fly over the prices, row by row. */
export class BarragePaint implements ExtensionPaint {
  readonly ClassName = 'BarragePaint'
  readonly IsAnimation = true
  /** The next picture is one step further. */
  IsMoveStep = false
  /** Remarks that wait for their turn: whoever adds one lets it fly. */
  readonly BarrageList: Barrage[] = []
  private flying: Flying[] = []

  constructor(private readonly border: ChartBorder) {}

  SetOption(option: { BarrageList?: readonly Barrage[] } = {}): void {
    this.BarrageList.push(...(option.BarrageList ?? []))
  }

  Draw(pen: Pen): void {
    const ratio = GetDevicePixelRatio()
    const { Font, Height, Color } = style.Barrage
    const top = this.border.GetTopTitle()
    if (this.IsMoveStep) this.move(STEP * ratio)
    this.IsMoveStep = false
    const rows = Math.floor((this.border.GetBottom() - top) / (Height * ratio))
    for (let row = 0; row < rows && this.BarrageList.length > 0; row++) this.start(pen, row, ratio)

    pen.save()
    pen.beginPath()
    pen.rect(this.border.GetLeft(), top, this.border.GetWidth(), this.border.GetBottom() - top)
    pen.clip()
    pen.font = Font
    pen.textAlign = 'left'
    pen.textBaseline = 'middle'
    for (const { Text, Color: own, row, left } of this.flying) {
      pen.fillStyle = own ?? Color
      pen.fillText(Text, left, top + (row + 0.5) * Height * ratio)
    }
    pen.restore()
  }

  private move(distance: number) {
    for (const barrage of this.flying) {
      barrage.left -= distance
      barrage.right -= distance
    }
    this.flying = this.flying.filter(({ right }) => right > this.border.GetLeft())
  }

  /** Lets the next remark into a row as soon as the one before it leaves room. */
  private start(pen: Pen, row: number, ratio: number) {
    const left = this.border.GetRight()
    const isFree = this.flying.every(
      (other) => other.row !== row || other.right + GAP * ratio < left,
    )
    if (!isFree) return
    const next = this.BarrageList.shift()!
    const right = left + textWidth(pen, style.Barrage.Font, next.Text)
    this.flying.push({ ...next, row, left, right })
  }
}
