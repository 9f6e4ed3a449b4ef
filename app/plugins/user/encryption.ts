import { settings } from '../../settings'
import { aesCbc, hmacSha256, rsa } from './ciphers'

/** What an encrypted account call sends in place of its plain body. */
export interface EncryptedAccountRequest {
  ReqBody: string
  Key: string
}

/** The account service holds the same key and vector, so equal texts give equal results. */
export const aesEncrypt = (text: string) => aesCbc(settings().bodyKey, settings().bodyVector, text)

export const rsaEncrypt = (rsakey: string) => rsaEncryptTwo(rsakey, settings().bodyKey)

export const rsaEncryptTwo = (rsakey: string, text: string) =>
  rsa(`-----BEGIN PUBLIC KEY-----\n${rsakey}\n-----END PUBLIC KEY-----`, text)

export const encryptBody = (rsakey: string, body: object): EncryptedAccountRequest => ({
  ReqBody: aesEncrypt(JSON.stringify(body)),
  Key: rsaEncrypt(rsakey),
})

/** The signature that sensitive calls carry beside the time they sign. */
export function getSignature(value: number | string, token: string): string {
  if (!token) throw new Error('A signature needs an access token: sign in first')
  return hmacSha256(token, String(value))
}
