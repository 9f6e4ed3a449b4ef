/** Addresses of functions name what they want to know of the user: "{$webserver}/home?user={$userid}". */
export type TemplateValues = Readonly<Record<string, string | undefined>>

/** What has no value becomes an empty text. */
export const replaceTemp = (template: string, values: TemplateValues) =>
  template.replace(/\{\$([^{}]*)\}/g, (_, name: string) => values[name.trim()] ?? '')

type Parameters = Readonly<Record<string, string | number | undefined>>

export const getParam = (parameters: Parameters) =>
  Object.entries(parameters)
    .map(([name, value]) => `${name}=${encodeURIComponent(value ?? '')}`)
    .join('&')

/** Appends parameters to an address, or to the route behind its "#/". A skin that it names already stays. */
export function getUrl(address: string, parameters: Parameters): string {
  const { themeType, ...others } = parameters
  const appended = address.includes('themeType=') ? others : parameters
  if (!Object.keys(appended).length) return address
  // What else stands behind a "#" names a section of the page, and stays the last.
  const end = address.search(/#(?!\/)|$/)
  const target = address.slice(0, end)
  const route = target.slice(target.indexOf('#') + 1)
  return target + (route.includes('?') ? '&' : '?') + getParam(appended) + address.slice(end)
}
