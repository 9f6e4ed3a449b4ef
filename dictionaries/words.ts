/** The words of a text: long code lists stay readable when they are written as one. */
export const words = (text: string): string[] => text.split(/\s+/).filter(Boolean)
