/** All that addresses have been filled with: a tab outlives the renewal of its token. */
const secrets = new Set<string>()

export function noteSecrets(...values: (string | undefined)[]) {
  for (const value of values) if (value) secrets.add(value).add(encodeURIComponent(value))
}

/** Our own pages, too, hand the token on to those that they open. */
const secretParameter = /(?<=[?&])(?:(?:access_|refresh_|user_)?token|loginAppKey)=[^&#]*&?/gi

/** The address as somebody else may get it. */
export function withoutSecrets(address: string) {
  let rest = address.replace(secretParameter, '')
  if (rest !== address) rest = rest.replace(/[?&](?=#|$)/g, '')
  for (const secret of secrets) rest = rest.replaceAll(secret, '')
  return rest
}
