/** The script that a page view means for the service layer. A text that only mentions the word is none. */
export const scriptIn = (consoleLine: string) => /^execute\s*:(.*)$/is.exec(consoleLine)?.[1]
