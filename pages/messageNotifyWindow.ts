import VyrCheckBox from '@/components/common/controls/VyrCheckBox.vue'
import { mountAuxiliary } from './auxiliary/mount'

mountAuxiliary(
  'messageNotifyWindow',
  () => import('./auxiliary/PlaceholderView.vue'),
  (app) => app.component('hCheckbox', VyrCheckBox),
)
