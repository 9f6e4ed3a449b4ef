import { onBeforeUnmount, watch, type ShallowRef } from 'vue'
import { isTextField } from '@/app_shell/keys/typing'
import { useCommonStore } from '@/app_shell/store/common'
import { useRootStore } from '@/app_shell/store/root'
import { getColorByLessName } from '@/app_shell/utils/domUtils'
import {
  REDaror,
  REDAROR_EVENT_ID,
  type ChartEventCallback,
  type ChartKinds,
  type ChartOption,
  type FacadeOf,
} from '@/chart_engine'
import '@/chart_engine/toolbar/toolbar.css'
import { useElementSize } from '@/components/common/useElementSize'

/** The largest text on an axis, in px. Axes have a fixed width: larger labels would lose their units. */
const LARGEST_ON_AXIS = 12

/** Listeners by the names of the engine's events. */
export type EngineEvents = Partial<Record<keyof typeof REDAROR_EVENT_ID, ChartEventCallback>>

/** The kind of a chart, as the engine's options name it. */
export type EngineKind = keyof ChartKinds

interface EngineSetup<Kind extends EngineKind> {
  option: () => ChartOption<Kind>
  events?: () => EngineEvents
}

/**
 * The engine's chart in an element whose parent has the room for it. It is made as soon as there is room, follows the
 * parent's size, the skin and the screen, and ends with its component. It takes the calls of the kind that its option
 * names, and no others.
 */
export function useEngineChart<Kind extends EngineKind>(
  area: ShallowRef<HTMLElement | null>,
  setup: EngineSetup<Kind>,
) {
  const common = useCommonStore()
  const root = useRootStore()
  let engine: FacadeOf<Kind> | null = null
  let fill = () => {}
  let filling = new AbortController()
  const listeners: EngineEvents[] = []
  const forNewChart: ((engine: FacadeOf<Kind>) => void)[] = []

  useElementSize(
    () => area.value?.parentElement ?? null,
    ({ width, height }) => {
      const size = { width: `${width}px`, height: `${height}px` }
      // A chart that comes back into view has its old size, and still its picture.
      if (
        !area.value ||
        (area.value.style.width === size.width && area.value.style.height === size.height)
      )
        return
      Object.assign(area.value.style, size)
      if (!engine) return create(area.value)
      engine.OnSize()
      // The picture is gone with the old size: the page must not paint before there is a new one.
      engine.REDarorContainer?.DrawStart()
    },
  )

  function create(host: HTMLElement) {
    engine = REDaror.Init(host, getColorByLessName) as unknown as FacadeOf<Kind>
    setOption()
    for (const apply of forNewChart) apply(engine)
    fill()
  }

  /** Every option makes a new chart, which has no listeners yet. */
  function setOption() {
    engine?.SetOption(setup.option())
    setChartStyle()
    const all = [setup.events?.() ?? {}, ...listeners]
    for (const name of new Set(all.flatMap(Object.keys) as (keyof EngineEvents)[])) {
      // The engine takes one listener for an event, and may want its answer.
      const callbacks = all.flatMap((events) => events[name] ?? [])
      const callback: ChartEventCallback = (...told) => callbacks.map((each) => each(...told))[0]
      engine?.AddEventCallback({ event: REDAROR_EVENT_ID[name], callback })
    }
  }

  /** Gives the engine the page's fonts and colours, which it forgets with every new option, skin and screen. */
  function setChartStyle() {
    const fontOf = (size: number) => `${size * common.devicePixelRatio}px ${common.fontFamily}`
    const Font = fontOf(root.textSize)
    const axisFont = fontOf(Math.min(root.textSize, LARGEST_ON_AXIS))
    const MaxMin = { Font, Color: getColorByLessName('--chart-default-text-color') }
    const fonts = { TitleFont: Font, FrameSplitTextFont: axisFont, CorssCursorTextFont: axisFont }
    REDaror.SetStyle({ ...fonts, KLine: { MaxMin } })
  }

  watch(
    () => [root.theme, root.riseColor, root.textSize],
    () => {
      engine?.UpdateStyleAndDraw()
      setChartStyle()
      engine?.ReloadResource({ Draw: true })
    },
    // The page has to wear its new colours first.
    { flush: 'post' },
  )
  watch(
    () => common.devicePixelRatio,
    (ratio, before) => {
      engine?.ResetSizeWhenDevicePixelRatioChange(ratio, before)
      setChartStyle()
    },
  )
  onBeforeUnmount(() => {
    filling.abort()
    engine?.dispose()
    engine = null
  })

  function beginFilling() {
    filling.abort()
    filling = new AbortController()
  }

  function blank() {
    beginFilling()
    engine?.REDarorContainer?.awaitData()
    if (engine) engine.CanvasElement.style.opacity = '0'
  }

  return {
    /**
     * Tells what the chart shows, and how the engine gets it: when the chart is made or comes into view, when the
     * content is another one, and whenever the answer is called. Without content the picture goes.
     */
    fillWith<T>(
      content: () => T | undefined,
      give: (engine: FacadeOf<Kind>, content: T) => void,
      isInView = () => true,
    ) {
      fill = () => {
        beginFilling()
        const container = engine?.REDarorContainer
        if (!engine || !container || !isInView()) return
        const shown = content()
        if (shown === undefined) {
          if (container.keepsPlace) blank()
          return
        }
        give(engine, shown)
        if (container.keepsPlace) return
        container.keepsPlace = true
        container.DrawStart()
        engine.CanvasElement.style.opacity = ''
      }
      watch([isInView, content], fill)
      return fill
    },
    /** Lasts until the chart is filled anew, blank, hidden or gone: so long, older data are asked for. */
    get filling(): AbortSignal {
      return filling.signal
    },
    /** Hides the picture at once, and what the data window says of it, until there is something new to show. */
    blank,
    /** The engine's chart; nothing before there is room for it. */
    get engine(): FacadeOf<Kind> | null {
      return engine
    },
    /** Hears events beside whoever else does. To be called while the component is set up. */
    listen(events: EngineEvents) {
      listeners.push(events)
    },
    /** A key that was pressed beside the chart. */
    pressKey(event: KeyboardEvent) {
      engine?.SetChartKeyDownEvent(event)
    },
    /** The arrow keys go where the pointer is, unless the user is typing. */
    takeKeys() {
      if (!isTextField(document.activeElement)) engine?.Focus()
    },
    /** Gives the chart something that no option holds: when it is made, and whenever that changes. */
    keep<T>(content: () => T, apply: (engine: FacadeOf<Kind>, value: T) => void) {
      forNewChart.push((made) => apply(made, content()))
      this.follow(content, apply)
    },
    /** Gives the chart a setting whenever it changes. A new chart has it from its option. */
    follow<T>(setting: () => T, apply: (engine: FacadeOf<Kind>, value: T, before: T) => void) {
      watch(setting, (value, before) => {
        if (engine) apply(engine, value, before)
      })
    },
  }
}

/** A chart of one kind; without a kind, what all charts have. */
export type EngineChart<Kind extends EngineKind = EngineKind> = ReturnType<
  typeof useEngineChart<Kind>
>
