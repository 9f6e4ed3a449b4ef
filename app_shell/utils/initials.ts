/** The table of readings is large: it is loaded with the first question. */
const loadInitials = () => import('@/dictionaries/identity/initials')

/** For each text, for each character, the initials of all its readings. */
export const convertPY = async (texts: readonly string[]) =>
  (await loadInitials()).nameInitials(texts)

export const convertSinglePY = async (text: string) => (await convertPY([text]))[0]!
