// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { hasOnlyTitles } from '../container/dynamicPicture'
import { BuildMinuteCoordinate } from '../intraday/minuteCoordinate'
import { openBars } from '../samples/barChart'
import { dailyPacket, olderPacket } from '../samples/dailyBars'
import { minuteDay } from '../samples/minuteDays'
import { userOf, type At } from '../samples/pointer'
import { openChart, stubCanvas } from '../samples/testCanvas'
import { REDAROR_EVENT_ID as EVENT, type DrawPictureRecord } from '../types'
import { WHOLE_DRAWING, type ChartDrawing } from './chartDrawing'
import { TRADE_GLYPHS } from './marks'
import { drawingTools, MARKER_CLASS } from './tools'

let bars: ReturnType<typeof openBars>
/**
 * One entry for each call of the storage callback, with its arguments; the list of drawings is the
 * first of them.
 */
let reports: unknown[][]

/**
 * Replaces both variables, so a test may call it again for a fresh chart with no reports, after
 * disposing of the old one.
 */
function open() {
  bars = openBars()
  reports = bars.told(EVENT.DRAW_PICTURE_STORAGE_CALLBACK)
}
beforeEach(() => {
  vi.useFakeTimers()
  stubCanvas()
  open()
})
afterEach(() => {
  bars.facade.dispose()
  vi.useRealTimers()
})

/** The last report, as it comes back from a file. */
const stored = (): DrawPictureRecord[] =>
  JSON.parse(JSON.stringify((reports.at(-1)![0] as ChartDrawing[]).map((each) => each.toRecord())))
const indexes = (n = 0) => bars.chart.drawings.store.all[n]!.Value.map(({ XValue }) => XValue)
const hit = ([X, Y]: At) => bars.chart.drawings.hit({ X, Y })
const figure = () => bars.chart.drawings.store.all[0]!.figureOn(bars.chart.drawings.sheet(0)!)
const yOf = (value: number) => bars.chart.Frame.GetYFromData(value)

/**
 * Expects the name to be known. Without points it only starts the tool, and with fewer than the
 * tool needs the drawing stays unfinished.
 */
function draw(name: string, ...points: At[]) {
  expect(bars.facade.CreateChartDrawPicture(name)).toBe(true)
  for (const point of points) bars.user.click(point)
}
/**
 * Its middle is (400, 150), where later tests press to take hold of the whole.
 */
const segment = () => draw('线段', bars.at(380, 200), bars.at(420, 100))
const recordAt = (Date: number, more: Partial<DrawPictureRecord> = {}): DrawPictureRecord => ({
  ClassName: 'ChartDrawPictureHorizontalLine',
  FrameID: 0,
  Value: [{ YValue: bars.chart.Frame.main.GetYData(150), DateTime: { Date } }],
  ...more,
})
const dateOf = (index: number) => bars.chart.anchors.bars[index]!.Date

describe('every tool is placed, stored, restored and hit', () => {
  /** A bar and a height on each drawing of (380, 200), (420, 100) and (440, 180), far from all handles. */
  const onIt: Record<string, [number, number]> = {
    线段: [400, 150],
    射线: [400, 150],
    趋势线: [428, 80],
    水平线: [490, 200],
    平行线: [460, 130],
    平行通道: [430, 140],
    价格通道线: [360, 120],
    M头W底: [480, 150],
    圆弧线: [460, 200],
    矩形: [400, 100],
    平行四边形: [420, 230],
    三角形: [430, 140],
    圆: [340, 100],
    对称角度: [440, 150],
    江恩角度线: [460, 175],
    斐波那契周期线: [435, 60],
    阻速线: [440, 150],
    黄金分割: [400, 138],
    百分比线: [400, 125],
    波段线: [400, 162],
    文本: [381, 212],
    'icon-arrow_up': [380, 212],
    'icon-arrow_down': [380, 188],
  }
  const arrows = ['icon-arrow_up', 'icon-arrow_down'].map((name) => ({ name, points: 1 }))

  test.each([...drawingTools, ...arrows])('$name', ({ name, points }) => {
    const places = [bars.at(380, 200), bars.at(420, 100), bars.at(440, 180)].slice(0, points)
    draw(name, ...places)
    // However many points the tool needs, there is one report: those before the last tell nothing.
    expect(reports).toHaveLength(1)
    const records = stored()
    expect(records[0]!.Value[0]!.DateTime.Date).toBe(dateOf(380))

    // A fresh chart has nothing but the records, so whatever is hit below came through storage.
    // Restoring itself tells nothing.
    bars.facade.dispose()
    open()
    bars.facade.CreateChartDrawPictureByStorage(records)
    bars.chart.DrawStart()
    expect(reports).toEqual([])
    expect(places.map((place) => hit(place)?.handle)).toEqual([0, 1, 2].slice(0, points))
    // For 黄金分割 the spot is on the 61.8% level: 200 − 100 × 0.618 = 138.2, within reach of 138. For
    // 文本 it is inside the box that begins at (380, 200).
    expect(hit(bars.at(...onIt[name]!))?.handle).toBe(WHOLE_DRAWING)
    expect(hit(bars.at(350, 45))).toBeNull()
  })
})

describe('placing', () => {
  test('a drag places two points, a click the third; a short move places none', () => {
    const { user, at } = bars
    draw('三角形')
    // Had this move of 4 pixels placed a point, the next drag would complete the triangle and
    // cause a report before the click.
    user.drag(at(380), [at(380)[0] + 4, 154])
    user.drag(at(380), at(400, 100))
    expect(reports).toEqual([])
    user.click(at(420))
    expect(indexes()).toEqual([380, 400, 420])
  })

  test('an unknown name starts nothing, and a press outside the windows places nothing', () => {
    expect(bars.facade.CreateChartDrawPicture('螺旋')).toBe(false)
    const finished = bars.told(EVENT.ON_FINISH_DRAWPICTURE)
    // The press at height 490 leaves the tool waiting; the next one, inside, finishes the line
    // without a mouseup.
    draw('水平线', [400, 490])
    expect(finished).toEqual([])
    bars.user.mouse('mousedown', bars.at(400))
    expect(finished).toHaveLength(1)
  })

  test('Escape drops a new drawing and puts a moved one back', () => {
    const { user, at } = bars
    draw('线段', at(380))
    user.key('Escape')
    // This must not become the second point of the dropped segment. `stored` needs a report to
    // read, so an empty list has been told by now.
    user.click(at(420))
    expect(stored()).toEqual([])

    segment()
    user.mouse('mousedown', at(400))
    user.mouse('mousemove', at(450))
    // Escape comes while the button is still down; the mouseup after it must not set the segment
    // down 50 bars further.
    user.key('Escape')
    user.mouse('mouseup', at(450))
    expect(indexes()).toEqual([380, 420])
  })

  test('the legs of a wave that reach beyond the newest bar keep their width', () => {
    // Two clicks make all five points, each 10 bars after the one before. The last ones have no
    // bar whose date could be stored for them, yet they must come back in the same places.
    draw('M头W底', bars.at(480, 200), bars.at(490, 100))
    const records = stored()
    bars.facade.ClearChartDrawPicture(false)
    bars.facade.CreateChartDrawPictureByStorage(records)
    bars.chart.DrawStart()
    expect(indexes()).toEqual([480, 490, 500, 510, 520])
  })
})

describe('figures', () => {
  test('a ray goes on to the edge, where it cannot be hit', () => {
    // The line rises by 5 pixels of Y for every 20 bars to the left, so at bar 360 it is at 150 +
    // 3 × 5 = 165. That spot is on the extension, which is seen but not taken hold of.
    draw('射线', bars.at(420, 150), bars.at(400, 155))
    expect(figure().extension!.at(-1)!.X).toBeCloseTo(0)
    expect(hit(bars.at(360, 165))).toBeNull()
  })

  test('levels name their share and their price', () => {
    // Level 0 is at the first point, the low one, so 61.8% is 0.618 of the way from its price to
    // the high one.
    const [low, high] = [200, 100].map((y) => bars.chart.Frame.main.GetYData(y))
    draw('黄金分割', bars.at(380, 200), bars.at(420, 100))
    expect(figure().labels![4]!.text).toBe(`61.8% ${(low! + (high! - low!) * 0.618).toFixed(2)}`)
  })

  test.each([
    [0, /^\d+\.\d{2}$/],
    [5, /^\d+\.\d{5}$/],
  ])('a horizontal line has two decimals, or the %i of its chart', (px_precision, text) => {
    // A precision of 0 counts as none given: the text then has two decimals.
    bars.facade.SetData({ ...bars.packet, px_precision })
    draw('水平线', bars.at(400))
    expect(figure().labels![0]!.text).toMatch(text)
  })
})

describe('a finished drawing', () => {
  test('moves as a whole or by one handle', () => {
    const { user, at } = bars
    segment()
    // Pressed at its middle, the segment moves by 10 bars and 20 pixels: heights 200 and 100
    // become 220 and 120. Its second point is then at (430, 120), where the next drag takes hold
    // of that handle alone, so the first stays at 390.
    user.drag(at(400, 150), at(405, 160), at(410, 170))
    expect(stored()[0]!.Value.map(({ YValue }) => Math.round(yOf(YValue)))).toEqual([220, 120])
    user.drag(at(430, 120), at(470, 120))
    expect(indexes()).toEqual([390, 470])
  })

  test('stays on its bars when older ones come', () => {
    segment()
    bars.facade.AppendData(olderPacket(bars.packet, 300))
    bars.chart.DrawStart()
    // The 300 older bars come in front: 380 + 300 = 680 and 420 + 300 = 720.
    expect(indexes()).toEqual([680, 720])
  })

  test('goes with Delete once it is pressed, or by its menu, which the page does not hear of', () => {
    const { user, at } = bars
    segment()
    draw('水平线', at(400, 60))
    draw('水平线', at(400, 230))
    // Placing a drawing does not select it, so this Delete finds nothing to remove and all three
    // stay.
    user.key('Delete')
    expect(stored()).toHaveLength(3)
    user.click(at(450, 60))
    user.key('Delete')
    const page = vi.fn()
    document.addEventListener('contextmenu', page, { once: true })
    user.mouse('contextmenu', at(450, 230), 2)
    user.choose('删除')
    expect(stored().map(({ ClassName }) => ClassName)).toEqual(['ChartDrawPictureSegment'])
    expect(page).not.toHaveBeenCalled()
    expect(user.menu()).toEqual([])
  })

  test('takes the texts of a form as numbers, and keeps its text for an empty one', () => {
    draw('文本', bars.at(400))
    const { Guid } = stored()[0]!
    bars.facade.SetDrawPictureOptions({ Guid: Guid!, Text: '支撑', LineWidth: '5' })
    // The blank text and the missing LineWidth both leave what the first call set.
    bars.facade.SetDrawPictureOptions({ Guid: Guid!, Text: ' ', FontOption: { Size: 20 } })
    expect(stored()).toMatchObject([{ Text: '支撑', LineWidth: 5, FontOption: { Size: 20 } }])
  })

  test('leaves the cheap redraw to the chart', () => {
    segment()
    bars.user.mouse('mouseout', [0, 0])
    expect(hasOnlyTitles(bars.chart)).toBe(true)
  })
})

describe('stored drawings', () => {
  test('without their bars or window are kept, and come with them', () => {
    const older = olderPacket(bars.packet, 300)
    bars.facade.CreateChartDrawPictureByStorage([
      recordAt(Number(older.data![100]![0])),
      recordAt(dateOf(400), { FrameID: 3 }),
    ])
    expect(hit(bars.at(450))).toBeNull()
    // Restoring tells nothing, so one more drawing is placed to get a report. It lists the two
    // that wait as well.
    draw('icon-arrow_up', bars.at(350, 60))
    expect(stored()).toHaveLength(3)
    bars.facade.AppendData(older)
    bars.chart.DrawStart()
    // The older bars push bar 450 to 750, and the record's date now belongs to bar 100.
    expect(hit(bars.at(750))?.drawing.Value[0]!.XValue).toBe(100)
    bars.facade.CreateChartDrawPicture('全部删除')
    expect(stored()).toEqual([])
  })

  test('that begin before the loaded bars run into them, and move as a whole', () => {
    segment()
    const later = { ...bars.packet, data: bars.packet.data!.slice(390) }
    // Clearing must not report here: `stored` below still reads the segment from the report before
    // it. With the data now beginning at bar 390, its points fall on 380 − 390 = −10 and 420 − 390
    // = 30.
    bars.facade.ClearChartDrawPicture(false)
    bars.facade.SetData(later)
    bars.facade.CreateChartDrawPictureByStorage(stored())
    bars.chart.DrawStart()
    expect(indexes()).toEqual([-10, 30])

    // Bar 10 is halfway between −10 and 30, so the mean height is on the line there. The drag by 5
    // bars also moves the point that has no loaded bar: 380 becomes 385.
    const [start, end] = figure().lines![0]!
    const y = (start!.Y + end!.Y) / 2
    bars.user.drag(bars.at(10, y), bars.at(15, y))
    bars.facade.SetData(bars.packet)
    bars.chart.DrawStart()
    expect(indexes()).toEqual([385, 425])
  })

  test('that are damaged are skipped', () => {
    const sound = recordAt(dateOf(400))
    const damage = [
      { ClassName: 'X' },
      { FrameID: -1 },
      { Value: [] },
      { Value: [null] },
      { Value: 7 },
    ]
    // The sound record comes last, so an error thrown over a damaged one would lose it.
    const damaged = [null, 'text', ...damage.map((part) => ({ ...sound, ...part }))]
    bars.facade.CreateChartDrawPictureByStorage([...damaged, sound] as DrawPictureRecord[])
    expect(bars.chart.drawings.store.all).toHaveLength(1)
  })

  test('of a day without a bar stand on the bar that holds it', () => {
    const packet = dailyPacket(500)
    const day = dateOf(400)
    // Without its own bar, the day falls to the next later one, which has moved from 401 to 400.
    bars.facade.SetData({ ...packet, data: packet.data!.toSpliced(400, 1) })
    bars.facade.CreateChartDrawPictureByStorage([recordAt(day)])
    bars.chart.DrawStart()
    expect(indexes()).toEqual([400])
  })

  test.each([
    ['closed', false, [{ Guid: 'in 0' }, { Guid: 'in 2', FrameID: 1 }]],
    ['closed while it was enlarged', true, [{ Guid: 'in 0' }, { Guid: 'in 1', FrameID: 1 }]],
  ])('go with a window that is %s, and those below move up', (_name, isEnlarged, left) => {
    bars.facade.CreateChartDrawPictureByStorage(
      [0, 1, 2].map((FrameID) => recordAt(dateOf(400), { FrameID, Guid: `in ${FrameID}` })),
    )
    if (isEnlarged) bars.chart.DrawEnlargedIndex('MACD')
    // Normally 1 is the window itself: its drawing goes and the one in window 2 moves up to 1.
    // With MACD enlarged, 1 is only its place on the screen; its own number is 2, so `in 2` goes
    // and `in 1` stays.
    bars.chart.RemoveIndexWindow(1)
    expect(stored()).toMatchObject(left)
  })
})

test('the mark of a trade is told, and is neither moved, stored nor deleted with the drawings', () => {
  const { facade, user, at } = bars
  const [pressed, met] = [EVENT.ON_CUSTOM_ICON_MOUSEDOWN, EVENT.ON_CUSTOM_ICON_MOUSEMOVE].map(
    bars.told,
  )
  const mark = recordAt(dateOf(400), {
    ClassName: MARKER_CLASS,
    Text: TRADE_GLYPHS[0],
    IsSale: true,
    Id: 'buy',
  })
  mark.Value[0]!.DateTime.Time = 1402
  facade.CreateChartDrawPictureByStorage([mark])
  // The press is told to the page but starts no move. Neither Delete nor 全部删除 removes the mark, so
  // the pointer still meets it at bar 400 afterwards.
  user.drag(at(400), at(450))
  user.key('Delete')
  facade.CreateChartDrawPicture('全部删除')
  user.mouse('mousemove', at(400))
  expect([pressed![0]![0], met!.at(-1)![0]]).toEqual(['buy', 'buy'])

  draw('icon-arrow_down', at(350))
  expect(stored()).toHaveLength(1)
  facade.ClearCustomChartDrawPicture()
  expect(bars.chart.drawings.store.all.map(({ IsSale }) => IsSale)).toEqual([false])
})

test('a drawing in minutes still to come stays there while the day grows', () => {
  const facade = openChart({ Type: '分钟走势图', Symbol: '600000.XSHG' })
  const sections = [{ open_time: 930, close_time: 1130 }]
  const chart = facade.REDarorContainer!
  const show = (minutes: number) => {
    facade.SetData([minuteDay({ sections, minutes })], sections, BuildMinuteCoordinate(sections))
    chart.DrawStart()
  }
  show(30)
  facade.CreateChartDrawPicture('线段')
  // Only 30 minutes have data, so index 90 has no bar yet. It gets one when 100 are shown, and the
  // point must still be there.
  userOf(chart).drag([chart.Frame.GetXFromIndex(10), 150], [chart.Frame.GetXFromIndex(90), 100])
  show(100)
  expect(chart.drawings.store.all[0]!.Value.map(({ XValue }) => XValue)).toEqual([10, 90])
  facade.dispose()
})
