import { randomUUID } from 'node:crypto'

/**
 * Opens the controls, which any page and any user of this machine could reach otherwise. It stands in the
 * environment, so whoever starts a terminal or a back end shares it with them and with nobody else.
 */
export const controlKey = (process.env.DEVUZUD_CONTROL_KEY ||= randomUUID())

export const controlAddress = (site: string, name: string, fields: Record<string, string> = {}) =>
  `${site}/control/${name}?${new URLSearchParams({ ...fields, key: controlKey })}`
