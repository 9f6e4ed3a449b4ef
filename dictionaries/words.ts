/** The words of a text: long code lists stay readable when they are written as one. */
export const words = (text: string): string[] => text.split(/\s+/).filter(Boolean)

/** Words written as "id=caption"; the caption may be missing. */
export const captioned = (text: string): { id: string; caption?: string }[] =>
  words(text).map((word) => {
    const [id = '', caption] = word.split('=')
    return caption === undefined ? { id } : { id, caption }
  })
