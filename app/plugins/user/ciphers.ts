import { constants, createCipheriv, createHmac, publicEncrypt } from 'node:crypto'

/** The encrypted text in base 64. */
export function aesCbc(key: string, vector: string, text: string) {
  const cipher = createCipheriv('aes-128-cbc', key, vector)
  return cipher.update(text, 'utf8', 'base64') + cipher.final('base64')
}

/** The encrypted text in base 64. */
export const rsa = (key: string, text: string) =>
  publicEncrypt({ key, padding: constants.RSA_PKCS1_PADDING }, Buffer.from(text)).toString('base64')

/** The signature in hexadecimal. */
export const hmacSha256 = (key: string, text: string) =>
  createHmac('sha256', key).update(text).digest('hex')
