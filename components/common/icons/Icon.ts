import { h, type FunctionalComponent } from 'vue'
import { filled, symbols, type IconName } from './symbols'

/** A symbol as large as the text around it, in its colour. What it means is said by its button. */
export const Icon: FunctionalComponent<{ name: IconName }> = ({ name }) => {
  const solid = filled.has(name)
  return h(
    'svg',
    {
      class: 'icon',
      viewBox: '0 0 16 16',
      width: '1.167em',
      height: '1.167em',
      fill: solid ? 'currentColor' : 'none',
      stroke: solid ? 'none' : 'currentColor',
      'stroke-width': 1.3,
      'stroke-linecap': 'round',
      'stroke-linejoin': 'round',
      'aria-hidden': 'true',
    },
    [h('path', { d: symbols[name] })],
  )
}
Icon.props = ['name']
