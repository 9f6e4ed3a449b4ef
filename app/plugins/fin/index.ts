import type { MarketPlugin } from '@/contract/services/fin'

export const pluginFin: Partial<MarketPlugin> = {}
