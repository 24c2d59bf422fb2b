/** A signature's key and certificate in a PKCS #12 file, which Android's own tools read too. */
import { createPrivateKey, generateKeyPairSync, randomBytes, type KeyObject } from 'node:crypto'
import forge from 'node-forge'

const { asn1, pki, pkcs12 } = forge

export const OWNER_FIELDS = ['CN', 'OU', 'O', 'L', 'ST', 'C']

const DAY = 24 * 60 * 60 * 1000
const LAST_YEAR = 9999

export interface Signer {
  key: KeyObject
  certificate: Buffer
}

interface KeyRequest {
  name: string
  password: string
  years: number
  owner: Record<string, string>
}

const toBytes = (value: forge.asn1.Asn1) => Buffer.from(asn1.toDer(value).getBytes(), 'binary')

export function createKeyFile({ name, password, years, owner }: KeyRequest): Buffer {
  if (!(years >= 1)) throw new Error('A key must be valid for a year at least.')
  const { privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
  const key = pki.privateKeyFromPem(privateKey.export({ type: 'pkcs1', format: 'pem' }).toString())

  const certificate = pki.createCertificate()
  certificate.publicKey = pki.setRsaPublicKey(key.n, key.e)
  certificate.serialNumber = `01${randomBytes(8).toString('hex')}`
  // A phone's clock may be behind ours.
  certificate.validity.notBefore = new Date(Date.now() - DAY)
  const end = new Date()
  end.setUTCFullYear(Math.min(end.getUTCFullYear() + years, LAST_YEAR))
  certificate.validity.notAfter = end

  // A package whose certificate names nobody doesn't verify.
  const fields = Object.entries({ ...owner, CN: owner.CN || name })
    .filter(([, value]) => value)
    .map(([shortName, value]) => ({ shortName, value, valueTagClass: Number(asn1.Type.UTF8) }))
  certificate.setSubject(fields)
  certificate.setIssuer(fields)
  certificate.sign(key, forge.md.sha256.create())

  return toBytes(pkcs12.toPkcs12Asn1(key, certificate, password, { algorithm: 'aes256', friendlyName: name }))
}

export function openKeyFile(content: Buffer, password: string): Signer {
  try {
    const store = pkcs12.pkcs12FromAsn1(asn1.fromDer(content.toString('binary')), password)
    const bag = (bagType: string) => store.getBags({ bagType })[bagType]![0]
    return {
      key: createPrivateKey(pki.privateKeyToPem(bag(pki.oids.pkcs8ShroudedKeyBag).key!)),
      certificate: toBytes(pki.certificateToAsn1(bag(pki.oids.certBag).cert!))
    }
  } catch (error) {
    throw new Error("The signature's key file doesn't open with this password.", { cause: error })
  }
}
