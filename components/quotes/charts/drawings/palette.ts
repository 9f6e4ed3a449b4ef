import { DELETE_ALL } from '@/chart_engine/drawings/tools'
import type { IconName } from '@/components/common/icons/symbols'

export interface PaletteTool {
  /** As the chart knows it. */
  name: string
  icon: IconName
  title: string
}

const tool = (name: string, icon: IconName, title = name): PaletteTool => ({ name, icon, title })

/** The palette, row by row. */
export const TOOL_LIST: readonly PaletteTool[][] = [
  [
    tool('线段', 'drawSegment'),
    tool('射线', 'drawRay'),
    tool('趋势线', 'drawTrendLine'),
    tool('水平线', 'drawHorizontal'),
    tool('平行线', 'drawParallels'),
    tool('平行通道', 'drawChannel'),
    tool('价格通道线', 'drawPriceChannel'),
    tool('M头W底', 'drawWave'),
  ],
  [
    tool('圆弧线', 'drawArc', '圆弧'),
    tool('矩形', 'drawRectangle'),
    tool('平行四边形', 'drawParallelogram'),
    tool('三角形', 'drawTriangle'),
    tool('圆', 'drawCircle'),
    tool('对称角度', 'drawAngle'),
  ],
  [
    tool('江恩角度线', 'drawFan'),
    tool('斐波那契周期线', 'drawCycles'),
    tool('阻速线', 'drawSpeedLines'),
    tool('黄金分割', 'drawGoldenSection'),
    tool('百分比线', 'drawPercentages'),
    tool('波段线', 'drawEighths'),
  ],
  [
    tool('文本', 'drawText'),
    tool('icon-arrow_up', 'drawArrowUp', '上涨箭头'),
    tool('icon-arrow_down', 'drawArrowDown', '下跌箭头'),
    tool(DELETE_ALL, 'drawDelete'),
  ],
]
