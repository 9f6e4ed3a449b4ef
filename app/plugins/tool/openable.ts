/** Anything else could start a program. */
const openable = new Set(['http:', 'https:', 'mailto:'])

export function requireOpenable(address: string) {
  const { protocol } = new URL(address)
  if (!openable.has(protocol)) throw new Error(`Addresses of ${protocol} are not opened`)
}
