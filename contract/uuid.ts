/** 36 characters in the usual grouping. A page that comes unencrypted has no `crypto.randomUUID`. */
export function uuid() {
  const digits = Array.from(crypto.getRandomValues(new Uint8Array(36)), (byte) =>
    (byte % 16).toString(16),
  )
  digits[14] = '4'
  digits[19] = '89ab'[Number.parseInt(digits[19]!, 16) % 4]!
  for (const position of [8, 13, 18, 23]) digits[position] = '-'
  return digits.join('')
}
