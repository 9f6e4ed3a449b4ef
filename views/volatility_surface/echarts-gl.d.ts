// The package brings no types: these are the modules that are used here.
declare module 'echarts-gl/charts' {
  export const SurfaceChart: import('@/components/common/plot/library').PlotModules[number]
}

declare module 'echarts-gl/components' {
  export const Grid3DComponent: import('@/components/common/plot/library').PlotModules[number]
}
