/*
 * Pairs a fixed client name with page settings, read once on loading.
 */
import type { ClientPlugin } from '@/contract/services/plugins'
import { pageSettings } from '../../settings'

export const client: ClientPlugin = { client: 'rareraruzad-avu', settings: pageSettings() }
