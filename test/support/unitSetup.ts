/*
 * Works by being imported: timers begun later are cleared after the tests, and the widget host is
 * set once.
 */
import './fakeZuf'
import './lateWork'
import { setWidgetHost } from '@/components/common/host'
import { quietHost } from '@/components/common/quietHost'

setWidgetHost(quietHost)
