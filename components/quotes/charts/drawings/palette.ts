import { DELETE_ALL, toolLines } from '@/chart_engine/drawings/tools'
import type { IconName } from '@/components/common/icons/symbols'

export interface PaletteTool {
  /** The tool's name in the chart engine. */
  name: string
  icon: IconName
  title: string
}

const tool = (name: string, icon: IconName, title = name): PaletteTool => ({ name, icon, title })

/** Tools that the palette calls by another name than the engine. */
const titles: Partial<Record<string, string>> = { 圆弧线: '圆弧' }

const lines = toolLines.map((line) => line.map(({ name, icon }) => tool(name, icon, titles[name])))

/** The palette, line by line. Markers and the eraser stand behind the tools of the last one. */
export const TOOL_LIST: readonly PaletteTool[][] = [
  ...lines.slice(0, -1),
  [
    ...lines.at(-1)!,
    tool('icon-arrow_up', 'drawArrowUp', '上涨箭头'),
    tool('icon-arrow_down', 'drawArrowDown', '下跌箭头'),
    tool(DELETE_ALL, 'drawDelete'),
  ],
]
