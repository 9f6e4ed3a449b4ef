import { mountAuxiliary } from './auxiliary/mount'

mountAuxiliary('newWindow', () => import('./auxiliary/PlaceholderView.vue'))
