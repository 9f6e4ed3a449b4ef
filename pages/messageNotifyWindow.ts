import { mountAuxiliary } from './auxiliary/mount'

mountAuxiliary('messageNotifyWindow', () => import('./auxiliary/PlaceholderView.vue'))
