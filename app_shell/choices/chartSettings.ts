import { storage } from '../storage/pageStorage'

const STORED_AS = 'chartGlobalAttr'

type ChartGlobalAttr = Record<string, unknown>

/** Keeps one of the choices that all charts of the terminal share. */
export function setChartGlobalAttr(name: string, value: unknown) {
  storage.set(STORED_AS, { ...storage.get<ChartGlobalAttr>(STORED_AS), [name]: value })
}

/** One choice, or all of them; nothing before any was made. */
export function getChartGlobalAttr(): ChartGlobalAttr | undefined
export function getChartGlobalAttr<T>(name: string): T | undefined
export function getChartGlobalAttr(name?: string) {
  const record = storage.get<ChartGlobalAttr>(STORED_AS)
  return name === undefined ? record : record?.[name]
}
