import './fakeZuf'
import { setWidgetHost } from '@/components/common/host'
import { quietHost } from '@/components/common/quietHost'

setWidgetHost(quietHost)
