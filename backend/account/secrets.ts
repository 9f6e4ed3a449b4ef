import {
  constants,
  createCipheriv,
  createDecipheriv,
  createHmac,
  createPrivateKey,
  createPublicKey,
  generateKeyPair,
  privateDecrypt,
  publicEncrypt,
  randomBytes,
  timingSafeEqual,
  type KeyObject,
} from 'node:crypto'
import { promisify } from 'node:util'
import type { Storage } from '../storage'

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

/** Reads the key of an earlier start. A damaged one counts as none: nobody could sign in any more. */
function readKey(storage: Storage) {
  const kept = storage.prepare('SELECT pem FROM service_key').get() as { pem: string } | undefined
  try {
    return kept && createPrivateKey(kept.pem)
  } catch {
    storage.exec('DELETE FROM service_key')
  }
}

async function makeKey(storage: Storage) {
  const { privateKey } = await promisify(generateKeyPair)('rsa', { modulusLength: 2048 })
  const pem = privateKey.export({ type: 'pkcs8', format: 'pem' })
  storage.prepare('INSERT INTO service_key VALUES (?)').run(pem)
  return privateKey
}

/** The key outlasts the back end: applications that share a sign-in tell by it whose it is. */
export async function createServiceKey(storage: Storage): Promise<ServiceKey> {
  const privateKey = readKey(storage) ?? (await makeKey(storage))
  return {
    rsakey: createPublicKey(privateKey).export({ type: 'spki', format: 'der' }).toString('base64'),
    decrypt: (base64) => decryptWith(privateKey, base64),
  }
}

/** Encrypts for the service whose public key the server list carries. */
export function encryptFor(rsakey: string, secret: Buffer) {
  const key = `-----BEGIN PUBLIC KEY-----\n${rsakey}\n-----END PUBLIC KEY-----`
  return publicEncrypt({ key, padding: constants.RSA_PKCS1_PADDING }, secret).toString('base64')
}

/** Makes an encrypted body, as a client of the service does. */
export function sealEnvelope(rsakey: string, vector: string, body: object) {
  const bodyKey = randomBytes(16)
  const cipher = createCipheriv('aes-128-cbc', bodyKey, vector)
  const ReqBody = cipher.update(JSON.stringify(body), 'utf8', 'base64') + cipher.final('base64')
  return { ReqBody, Key: encryptFor(rsakey, bodyKey) }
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
