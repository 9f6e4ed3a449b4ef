import { LineChart } from 'echarts/charts'
import { GridComponent, TooltipComponent } from 'echarts/components'

/** Lines over two axes, with a tip. */
export default [LineChart, GridComponent, TooltipComponent]
