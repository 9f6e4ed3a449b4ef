import { BarChart, PieChart } from 'echarts/charts'
import { GridComponent, TooltipComponent } from 'echarts/components'
import { LabelLayout } from 'echarts/features'

/** Bars and pies, with a tip. */
export default [BarChart, PieChart, GridComponent, TooltipComponent, LabelLayout]
