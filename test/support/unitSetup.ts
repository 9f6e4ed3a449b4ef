import { afterAll, vi } from 'vitest'
import './fakeZuf'
import { setWidgetHost } from '@/components/common/host'
import { quietHost } from '@/components/common/quietHost'

setWidgetHost(quietHost)

// What a test has begun to load would else fail when its file is over.
afterAll(() => vi.dynamicImportSettled())
