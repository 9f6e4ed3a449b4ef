import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { storage } from '@/app_shell/storage/pageStorage'
import { useChartStore } from '@/app_shell/store/chart'
import type { ChartDrawing, DrawingLook, DrawPictureRecord } from '@/chart_engine'
import { DELETE_ALL, TEXT_CLASS } from '@/chart_engine/drawings/tools'
import { Feature } from '@/dictionaries/features'
import { keyOf } from '@/dictionaries/identity/securities'
import type { EngineChart } from '../frame/useEngineChart'
import type { ChartProps } from '../hub/types'

/** A drawing in its editor. */
export interface DrawingOptions extends DrawingLook<string> {
  Guid: string
  ClassName: string
}

interface DrawingsSetup {
  /** Charts of bars share one switch for their palette, charts within the day another. */
  palette: 'kline' | 'trend'
  /** Where the drawings are stored; without it they last as long as the security is shown. */
  key?: () => string
}

/** The user's drawings on a chart of the quote page. `DrawingDialogs` shows what this answers. */
export function useDrawings(props: Readonly<ChartProps>, chart: EngineChart, setup: DrawingsSetup) {
  const store = useChartStore()
  const isInUse = () => props.featureType === Feature.QuotePage && props.isActive && props.isShown
  const isBars = setup.palette === 'kline'
  const isPaletteShown = computed(
    () => isInUse() && (isBars ? store.drawPictureToolKlineShow : store.drawPictureToolTrendShow),
  )
  const activeTool = ref('')
  const isConfirmDelete = ref(false)
  const isDrawPictureEditor = ref(false)
  const drawPictureOption = shallowRef<DrawingOptions>()

  /** The key of the list that was read: only that one may be replaced. */
  let restoredKey: string | undefined
  /** What the drawings on the chart belong to. */
  let owner: string | undefined

  // A chart that comes back into view reads its drawings anew: another page may have changed them meanwhile.
  chart.keep(
    () => (isInUse() ? (setup.key?.() ?? keyOf(props.stockCodeKey)) : undefined),
    (engine, shown) => {
      if (!shown) return
      activeTool.value = ''
      isConfirmDelete.value = isDrawPictureEditor.value = false
      if (!setup.key && shown === owner) return
      owner = shown
      restoredKey = setup.key?.()
      const records = restoredKey && storage.get<DrawPictureRecord[]>(restoredKey)
      engine.ClearChartDrawPicture(false)
      engine.CreateChartDrawPictureByStorage(Array.isArray(records) ? records : [])
    },
  )

  function setDrawPictureStorage(drawings: ChartDrawing[]) {
    activeTool.value = ''
    const records = drawings.map((drawing) => drawing.toRecord())
    if (restoredKey) void storage.keep(restoredKey, records)
  }

  function editDrawPictureStorage(drawing: ChartDrawing) {
    const { Guid, ClassName, LineColor, LineWidth, LineType, FontOption } = drawing
    drawPictureOption.value = {
      Guid,
      ClassName,
      Text: ClassName === TEXT_CLASS ? drawing.Text : '',
      LineColor,
      LineWidth: String(LineWidth),
      LineType: String(LineType),
      FontOption: { ...FontOption },
    }
    isDrawPictureEditor.value = true
  }

  chart.listen({
    DRAW_PICTURE_STORAGE_CALLBACK: setDrawPictureStorage,
    DRAW_PICTURE_EDITOR_CALLBACK: editDrawPictureStorage,
  })

  /** The chart gets the keys back, for Escape and Delete. A new text is there to be written. */
  function drawPicture(name: string) {
    chart.engine?.CreateChartDrawPicture(name, undefined, (drawing) => {
      // The press that has placed it still gives the chart the keys, and would take them from the editor.
      if (drawing.ClassName === TEXT_CLASS) setTimeout(editDrawPictureStorage, 0, drawing)
    })
    chart.engine?.Focus()
  }

  function closeEditor() {
    isDrawPictureEditor.value = false
    chart.engine?.Focus()
  }

  // A tool that nobody sees must not take the next press.
  watch(isPaletteShown, () => {
    if (activeTool.value) chart.engine?.CancelChartDrawPicture()
    activeTool.value = ''
  })

  return reactive({
    isPaletteShown,
    activeTool,
    isConfirmDelete,
    isDrawPictureEditor,
    drawPictureOption,
    changeDrawPictureType(name: string) {
      if (name === DELETE_ALL) isConfirmDelete.value = true
      else {
        activeTool.value = name
        drawPicture(name)
      }
    },
    answerDelete(isConfirmed: boolean) {
      isConfirmDelete.value = false
      if (isConfirmed) drawPicture(DELETE_ALL)
      else chart.engine?.Focus()
    },
    changeDrawToolShow() {
      if (isBars) store.changeDrawPictureToolKlineShow(false)
      else store.changeDrawPictureToolTrendShow(false)
    },
    drawPictureEditorDetermine(options: DrawingOptions) {
      chart.engine?.SetDrawPictureOptions(options)
      closeEditor()
    },
    drawPictureEditorCancel: closeEditor,
  })
}

export type ChartDrawings = ReturnType<typeof useDrawings>
