import { SurfaceChart } from 'echarts-gl/charts'
import { Grid3DComponent } from 'echarts-gl/components'
import {
  ToolboxComponent,
  TooltipComponent,
  VisualMapContinuousComponent,
} from 'echarts/components'

/** A surface in a box that turns, coloured by its height. */
export default [
  SurfaceChart,
  Grid3DComponent,
  ToolboxComponent,
  TooltipComponent,
  VisualMapContinuousComponent,
]
