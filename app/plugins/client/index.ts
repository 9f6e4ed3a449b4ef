import type { ClientPlugin } from '@/contract/services/plugins'

export const client: ClientPlugin = { client: 'rareraruzad-avu' }
