import {
  constants,
  createDecipheriv,
  createHmac,
  generateKeyPair,
  privateDecrypt,
  timingSafeEqual,
  type KeyObject,
} from 'node:crypto'
import { promisify } from 'node:util'

export interface ServiceKey {
  /** The public key as the server list carries it. */
  rsakey: string
  /** Opens what a client encrypted with the public key. */
  decrypt: (base64: string) => Buffer
}

/** Removes PKCS#1 v1.5 padding by hand: Node.js no longer does it for private keys. */
function unpad(block: Buffer): Buffer {
  const end = block.indexOf(0, 2)
  if (block[0] !== 0 || block[1] !== 2 || end < 10)
    throw new Error('not encrypted for this service')
  return block.subarray(end + 1)
}

const decryptWith = (privateKey: KeyObject, base64: string) =>
  unpad(
    privateDecrypt(
      { key: privateKey, padding: constants.RSA_NO_PADDING },
      Buffer.from(base64, 'base64'),
    ),
  )

export async function createServiceKey(): Promise<ServiceKey> {
  const { publicKey, privateKey } = await promisify(generateKeyPair)('rsa', { modulusLength: 2048 })
  return {
    rsakey: publicKey.export({ type: 'spki', format: 'der' }).toString('base64'),
    decrypt: (base64) => decryptWith(privateKey, base64),
  }
}

/** Opens an encrypted body: `Key` holds the AES key, `ReqBody` the JSON text under it. */
export function openEnvelope(
  key: ServiceKey,
  vector: string,
  envelope: { ReqBody?: unknown; Key?: unknown },
): Record<string, unknown> {
  if (typeof envelope.ReqBody !== 'string' || typeof envelope.Key !== 'string') {
    throw new Error('the body must be encrypted')
  }
  const decipher = createDecipheriv('aes-128-cbc', key.decrypt(envelope.Key), vector)
  const plain = Buffer.concat([decipher.update(envelope.ReqBody, 'base64'), decipher.final()])
  return JSON.parse(plain.toString('utf8')) as Record<string, unknown>
}

export function isSignatureValid(signature: unknown, timestamp: unknown, token: string): boolean {
  if (typeof signature !== 'string' || typeof timestamp !== 'string') return false
  const expected = createHmac('sha256', token).update(timestamp).digest()
  const given = Buffer.from(signature, 'hex')
  return given.length === expected.length && timingSafeEqual(given, expected)
}
