/*
 * Lists the echarts parts for points and a line on a grid.
 */
import { LineChart, ScatterChart } from 'echarts/charts'
import { GridComponent } from 'echarts/components'

export default [ScatterChart, LineChart, GridComponent]
