import { BarChart } from 'echarts/charts'
import { GridComponent } from 'echarts/components'

/** Bars over two axes. */
export default [BarChart, GridComponent]
