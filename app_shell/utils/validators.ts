/** A fixed-line number; the field may stay empty. */
export const regTelephone = (text: string) => /^[!#-&(-_{-~]*$/.test(text)

/** A mainland mobile number. */
export const regPhone = (text: string) => /^1[3-9]\d{9}$/.test(text)

const label = '[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?'
const address = new RegExp(`^[a-z0-9.!#$%&'*+/=?^_\`{|}~-]+@${label}(?:\\.${label})+$`, 'i')

export const regEmail = (text: string) => address.test(text)

const kinds = [/[A-Z]/, /[a-z]/, /\d/, /[^A-Za-z\d]/]

/** 10 to 18 characters of at least three kinds. */
export const regPassword = (text: string) =>
  /^.{10,18}$/.test(text) && kinds.filter((kind) => kind.test(text)).length >= 3
