import forge from 'node-forge'
import type * as desktop from '../../../../plugins/user/ciphers'

// The browser's own ciphers lack this RSA padding, and are missing altogether in a page served unencrypted.
const { cipher, hmac, pki, util } = forge

export const aesCbc: typeof desktop.aesCbc = (key, iv, text) => {
  const sealing = cipher.createCipher('AES-CBC', key)
  sealing.start({ iv })
  sealing.update(util.createBuffer(text, 'utf8'))
  sealing.finish()
  return btoa(sealing.output.getBytes())
}

export const rsa: typeof desktop.rsa = (pem, text) =>
  btoa(pki.publicKeyFromPem(pem).encrypt(util.encodeUtf8(text), 'RSAES-PKCS1-V1_5'))

export const hmacSha256: typeof desktop.hmacSha256 = (key, text) => {
  const signing = hmac.create()
  signing.start('sha256', util.encodeUtf8(key))
  signing.update(util.encodeUtf8(text))
  return signing.digest().toHex()
}
