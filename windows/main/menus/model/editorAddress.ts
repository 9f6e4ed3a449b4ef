const SITE = '{$webserver}'

/** Where an editor's page stands, by its function's parameter and the address of the web site. */
export function editorAddress(parameter: string, site: string, defaultPath: string) {
  const base = site.trim().replace(/\/+$/, '')
  const path = parameter.trim()
  if (path.includes(SITE)) return path.replace(SITE, () => base)
  if (/^https?:\/\//i.test(path)) return path
  if (!path || !base) return base + defaultPath
  return path.startsWith('/') ? base + path : `${base}/${path}`
}
