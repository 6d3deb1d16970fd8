import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import type { StringEncryption } from '@/desktop/desktop'
import { type Keychain, systemKeychain } from './keychain'

const CIPHER = 'aes-256-gcm'
const KEY_BYTES = 32

/** The layout of an encrypted text: this byte, the nonce, the tag, the cipher text. */
const VERSION = 1
const NONCE_BYTES = 12
const TAG_BYTES = 16
const HEAD_BYTES = 1 + NONCE_BYTES + TAG_BYTES

export const createEncryption = (keychain: Keychain = systemKeychain): StringEncryption => {
  let key: Promise<Buffer> | null = null

  /** Callers share one attempt and its key; after a failed one the next call tries again. */
  const getKey = (): Promise<Buffer> => {
    key ??= readOrCreateKey(keychain).catch((error) => {
      key = null
      throw error
    })
    return key
  }

  return {
    isAvailable: () =>
      getKey().then(
        () => true,
        () => false,
      ),

    async encrypt(text) {
      const nonce = randomBytes(NONCE_BYTES)
      const cipher = createCipheriv(CIPHER, await getKey(), nonce, { authTagLength: TAG_BYTES })
      const body = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
      return Buffer.concat([Buffer.of(VERSION), nonce, cipher.getAuthTag(), body])
    },

    async decrypt(bytes) {
      if (bytes[0] !== VERSION || bytes.length < HEAD_BYTES) {
        throw new Error('This encrypted text has an unknown format.')
      }
      const nonce = bytes.subarray(1, 1 + NONCE_BYTES)
      const decipher = createDecipheriv(CIPHER, await getKey(), nonce, { authTagLength: TAG_BYTES })
      decipher.setAuthTag(bytes.subarray(1 + NONCE_BYTES, HEAD_BYTES))
      return Buffer.concat([decipher.update(bytes.subarray(HEAD_BYTES)), decipher.final()]).toString('utf8')
    },
  }
}

const readOrCreateKey = async (keychain: Keychain): Promise<Buffer> => {
  const stored = await keychain.read()
  if (stored !== null) return parseKey(stored)

  await keychain.write(randomBytes(KEY_BYTES).toString('base64'))
  // Reads the key back, because the next start will get what the keychain returns now.
  return parseKey((await keychain.read()) ?? '')
}

const parseKey = (text: string): Buffer => {
  const key = Buffer.from(text, 'base64')
  if (key.length !== KEY_BYTES || key.toString('base64') !== text) {
    throw new Error("The key in the system's keychain is damaged.")
  }
  return key
}
