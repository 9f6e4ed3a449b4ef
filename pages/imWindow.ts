import { mountAuxiliary } from './auxiliary/mount'

mountAuxiliary('imWindow', () => import('./auxiliary/PlaceholderView.vue'))
