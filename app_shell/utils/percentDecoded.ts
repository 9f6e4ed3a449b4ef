/** Percent-encoded text as it reads; any other text as it stands, also with a percent sign of its own. */
export function percentDecoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
