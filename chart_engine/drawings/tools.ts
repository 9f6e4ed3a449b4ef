import * as shapes from './figures'

/** A place in the chart's own measures. */
export interface Place {
  index: number
  value: number
}

export interface DrawingTool {
  name: string
  /** Stored with every drawing: it must never change. */
  className: string
  /** Points that the user places. */
  points: number
  /** Texts and markers have no shape: their look decides. */
  shape?: shapes.Shape
  /** Makes the points that are kept of those that were placed, and says how many they are. */
  kept?: { count: number; of(placed: readonly Place[]): Place[] }
}

export const TEXT_CLASS = 'ChartDrawPictureText'
export const MARKER_CLASS = 'CustomChartDrawPictureIconFont'
/** Chosen like a tool. */
export const DELETE_ALL = '全部删除'

/** Four legs of one width, between two heights. */
const wave: DrawingTool['kept'] = {
  count: 5,
  of: ([a, b]) =>
    [a!, b!, a!, b!, a!].map(({ value }, leg) => ({
      index: a!.index + leg * (b!.index - a!.index),
      value,
    })),
}

const goldenSection = shapes.levels([0, 0.236, 0.382, 0.5, 0.618, 0.809, 1, 1.382, 1.618])
const percentages = shapes.levels([0, 1 / 4, 1 / 3, 1 / 2, 2 / 3, 3 / 4, 1])
const eighths = shapes.levels(Array.from({ length: 9 }, (_, i) => i / 8))
const speedLines = shapes.fan([
  ['1', 1],
  ['2/3', 2 / 3],
  ['1/3', 1 / 3],
])
const gannAngles = shapes.fan([
  ['1:1', 1],
  ...[2, 3, 4, 8].flatMap((n): [string, number][] => [
    [`1:${n}`, 1 / n],
    [`${n}:1`, n],
  ]),
])

type Row<Icon> = readonly [
  name: string,
  icon: Icon,
  className: string,
  points: number,
  shape?: shapes.Shape,
  kept?: DrawingTool['kept'],
]

/** Lets the palette check the names of the icons. */
const toolsOf = <Icon extends string>(lines: readonly (readonly Row<Icon>[])[]) =>
  lines.map((line) =>
    line.map(([name, icon, className, points, shape, kept]) => {
      return { name, icon, className, points, shape, kept }
    }),
  )

/** The tools line by line, as the palette shows them. */
export const toolLines = toolsOf([
  [
    ['线段', 'drawSegment', 'ChartDrawPictureSegment', 2, shapes.polyline],
    ['射线', 'drawRay', 'ChartDrawPictureHaflLine', 2, shapes.ray],
    ['趋势线', 'drawTrendLine', 'ChartDrawPictureTrendLine', 2, shapes.trendLine],
    ['水平线', 'drawHorizontal', 'ChartDrawPictureHorizontalLine', 1, shapes.horizontalLine],
    ['平行线', 'drawParallels', 'ChartDrawPictureParallelLines', 3, shapes.parallelLines],
    ['平行通道', 'drawChannel', 'ChartDrawPictureParallelChannel', 3, shapes.parallelChannel],
    ['价格通道线', 'drawPriceChannel', 'ChartDrawPicturePriceChannel', 3, shapes.priceChannel],
    ['M头W底', 'drawWave', 'ChartDrawPictureWaveMW', 2, shapes.polyline, wave],
  ],
  [
    ['圆弧线', 'drawArc', 'ChartDrawPictureArc', 2, shapes.arc],
    ['矩形', 'drawRectangle', 'ChartDrawPictureRectangle', 2, shapes.rectangle],
    ['平行四边形', 'drawParallelogram', 'ChartDrawPictureParallelogram', 3, shapes.parallelogram],
    ['三角形', 'drawTriangle', 'ChartDrawPictureTriangle', 3, shapes.triangle],
    ['圆', 'drawCircle', 'ChartDrawPictureCircle', 2, shapes.circle],
    ['对称角度', 'drawAngle', 'ChartDrawPictureSymmetricAngle', 2, shapes.symmetricAngle],
  ],
  [
    ['江恩角度线', 'drawFan', 'ChartDrawPictureGannAngles', 2, gannAngles],
    ['斐波那契周期线', 'drawCycles', 'ChartDrawPictureFibonacciCycles', 2, shapes.fibonacciCycles],
    ['阻速线', 'drawSpeedLines', 'ChartDrawPictureSpeedLines', 2, speedLines],
    ['黄金分割', 'drawGoldenSection', 'ChartDrawPictureGoldenSection', 2, goldenSection],
    ['百分比线', 'drawPercentages', 'ChartDrawPicturePercentages', 2, percentages],
    ['波段线', 'drawEighths', 'ChartDrawPictureEighths', 2, eighths],
  ],
  [['文本', 'drawText', TEXT_CLASS, 1]],
])

export const drawingTools: readonly DrawingTool[] = toolLines.flat()

/** All markers are one class; their glyph tells them apart. */
export const markerTool: DrawingTool = { name: '', className: MARKER_CLASS, points: 1 }
