/*
 * Adds ECharts' mark area, which shaded ranges need, to the shared modules.
 */
import { MarkAreaComponent } from 'echarts/components'
import lineModules from '@/components/common/plot/lineModules'

export default [...lineModules, MarkAreaComponent]
