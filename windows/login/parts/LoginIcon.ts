import { h, type FunctionalComponent } from 'vue'

/** Lines on a grid of 16 by 16. */
const shapes = {
  eye: 'M1.5 8S4 3.7 8 3.7 14.5 8 14.5 8 12 12.3 8 12.3 1.5 8 1.5 8M8 6a2 2 0 1 1 0 4 2 2 0 0 1 0-4',
  eyeClosed: 'M1.8 6.2C3 8 5 9.6 8 9.6s5-1.6 6.2-3.4M8 9.6V12M4.3 8.6 3 10.7M11.7 8.6l1.3 2.1',
  gear: 'M8 5.8a2.2 2.2 0 1 1 0 4.4 2.2 2.2 0 0 1 0-4.4M6.9 1.8h2.2l.4 1.8 1.3.7 1.7-.6 1.1 1.9-1.3 1.2v1.5l1.3 1.2-1.1 1.9-1.7-.6-1.3.7-.4 1.8H6.9l-.4-1.8-1.3-.7-1.7.6-1.1-1.9 1.3-1.2V6.8L2.4 5.6l1.1-1.9 1.7.6 1.3-.7z',
  mail: 'M2 3.8h12v8.4H2zM2 4.3l6 4.5 6-4.5',
  phone:
    'M5.3 2.3 3.2 2.6c-1 4.7 4.6 11.2 9.8 10.8l.6-2.2-2.9-1.9-1.5 1.2C7.7 9.7 6.5 8.4 5.8 6.7l1.2-1.3z',
}

/** A symbol as large as the text around it, in its colour. */
export const LoginIcon: FunctionalComponent<{ name: keyof typeof shapes }> = ({ name }) =>
  h(
    'svg',
    {
      viewBox: '0 0 16 16',
      width: '1.333em',
      height: '1.333em',
      fill: 'none',
      stroke: 'currentColor',
      'stroke-width': 1.2,
      'stroke-linecap': 'round',
      'stroke-linejoin': 'round',
      'aria-hidden': 'true',
    },
    [h('path', { d: shapes[name] })],
  )
LoginIcon.props = ['name']
