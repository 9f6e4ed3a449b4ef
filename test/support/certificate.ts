import { createHash, generateKeyPairSync } from 'node:crypto'
import { isIP } from 'node:net'
import forge from 'node-forge'

const { pki } = forge
const DAY = 86_400_000
/** As the standard numbers the kinds of names. */
const [DNS_NAME, IP_ADDRESS] = [2, 7]

/** A certificate for a host that vouches for itself, good from yesterday to tomorrow. */
export function certificateFor(host: string) {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
  const key = privateKey.export({ type: 'pkcs8', format: 'pem' }) as string
  const names = [{ name: 'commonName', value: host }]
  const certificate = pki.createCertificate()
  certificate.publicKey = pki.publicKeyFromPem(
    publicKey.export({ type: 'spki', format: 'pem' }) as string,
  )
  certificate.serialNumber = '01'
  certificate.validity.notBefore = new Date(Date.now() - DAY)
  certificate.validity.notAfter = new Date(Date.now() + DAY)
  certificate.setSubject(names)
  certificate.setIssuer(names)
  certificate.setExtensions([
    { name: 'basicConstraints', cA: true },
    {
      name: 'subjectAltName',
      altNames: [isIP(host) ? { type: IP_ADDRESS, ip: host } : { type: DNS_NAME, value: host }],
    },
  ])
  certificate.sign(pki.privateKeyFromPem(key))
  return {
    key,
    cert: pki.certificateToPem(certificate),
    /** By this the engine knows its key. */
    fingerprint: createHash('sha256')
      .update(publicKey.export({ type: 'spki', format: 'der' }))
      .digest('base64'),
  }
}
