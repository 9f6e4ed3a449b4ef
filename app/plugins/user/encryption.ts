import { constants, createCipheriv, createHmac, publicEncrypt } from 'node:crypto'
import { settings } from '../../settings'

/** What an encrypted account call sends in place of its plain body. */
export interface EncryptedAccountRequest {
  ReqBody: string
  Key: string
}

/** The account service holds the same key and vector, so equal texts give equal results. */
export function aesEncrypt(text: string): string {
  const cipher = createCipheriv('aes-128-cbc', settings().bodyKey, settings().bodyVector)
  return cipher.update(text, 'utf8', 'base64') + cipher.final('base64')
}

export const rsaEncrypt = (rsakey: string) => rsaEncryptTwo(rsakey, settings().bodyKey)

export function rsaEncryptTwo(rsakey: string, text: string): string {
  const key = `-----BEGIN PUBLIC KEY-----\n${rsakey}\n-----END PUBLIC KEY-----`
  return publicEncrypt({ key, padding: constants.RSA_PKCS1_PADDING }, Buffer.from(text)).toString(
    'base64',
  )
}

export const encryptBody = (rsakey: string, body: object): EncryptedAccountRequest => ({
  ReqBody: aesEncrypt(JSON.stringify(body)),
  Key: rsaEncrypt(rsakey),
})

/** The signature that sensitive calls carry beside the time they sign. */
export function getSignature(value: number | string, token: string): string {
  if (!token) throw new Error('A signature needs an access token: sign in first')
  return createHmac('sha256', token).update(String(value)).digest('hex')
}
