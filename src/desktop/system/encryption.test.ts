/*
 * Tests encryption against a keychain in memory, whose text, failures and count of writes each
 * test can see or set. A second `createEncryption` on the same keychain stands for the next start
 * of the program, since it must read the key again.
 */
import { expect, test } from 'vitest'
import { createEncryption } from './encryption'
import type { Keychain } from './keychain'

/** A keychain whose content and moods the test sets. */
const fakeKeychain = (text: string | null = null) => {
  // The methods read this object's fields at each call, so a test can change them midway.
  const keychain: Keychain & { text: string | null; written: number; fails: boolean } = {
    text,
    written: 0,
    fails: false,
    async read() {
      // Gives way to other calls, so that calls made together really overlap.
      await new Promise(setImmediate)
      if (keychain.fails) throw new Error('locked')
      return keychain.text
    },
    async write(value: string) {
      await new Promise(setImmediate)
      keychain.written++
      keychain.text = value
    },
  }
  return keychain
}

// Decrypts with a second instance, which proves that the key came from the keychain and not from
// memory.
test.each(['', 'päss "wörd" 🔑', 'x'.repeat(100_000)])('a text survives', async (text) => {
  const keychain = fakeKeychain()
  const bytes = await createEncryption(keychain).encrypt(text)
  expect(await createEncryption(keychain).decrypt(bytes)).toBe(text)
})

// Holds because every call draws a new nonce.
test('one text never encrypts to the same bytes', async () => {
  const encryption = createEncryption(fakeKeychain())
  expect(await encryption.encrypt('secret')).not.toEqual(await encryption.encrypt('secret'))
})

test('a changed or missing byte fails to decrypt', async () => {
  const encryption = createEncryption(fakeKeychain())
  const bytes = await encryption.encrypt('secret')
  // "secret" gives 1 + 12 + 16 + 6 = 35 bytes, so this flips a bit in each of them and tries every
  // length from 0 to 34. Lengths below 29 fail the format check, the others fail on the tag.
  for (let at = 0; at < bytes.length; at++) {
    const changed = Uint8Array.from(bytes, (byte, index) => (index === at ? byte ^ 1 : byte))
    await expect(encryption.decrypt(changed), `byte ${at}`).rejects.toThrow()
    await expect(encryption.decrypt(bytes.subarray(0, at)), `${at} bytes`).rejects.toThrow()
  }
})

test('calls at the first start share one new key', async () => {
  const keychain = fakeKeychain()
  const encryption = createEncryption(keychain)
  const [bytes] = await Promise.all([
    encryption.encrypt('a'),
    encryption.encrypt('b'),
    encryption.isAvailable(),
  ])
  // Separate attempts would each write a key, and texts under an overwritten one would be lost.
  expect(keychain.written).toBe(1)
  expect(await createEncryption(keychain).decrypt(bytes)).toBe('a')
})

test('a keychain that was locked is asked anew, and its key is kept', async () => {
  const keychain = fakeKeychain()
  const bytes = await createEncryption(keychain).encrypt('secret')

  keychain.fails = true
  const encryption = createEncryption(keychain)
  expect(await encryption.isAvailable()).toBe(false)
  await expect(encryption.encrypt('other')).rejects.toThrow('locked')

  // The same instance must recover, so a failed attempt may not be remembered.
  keychain.fails = false
  expect(await encryption.isAvailable()).toBe(true)
  expect(await encryption.decrypt(bytes)).toBe('secret')
  expect(keychain.written).toBe(1)
})

// The last case is valid base64 but holds 31 bytes, one short of a key.
test.each(['', 'not a key', Buffer.alloc(31).toString('base64')])(
  'a damaged key makes encryption unavailable and stays: %j',
  async (text) => {
    const keychain = fakeKeychain(text)
    expect(await createEncryption(keychain).isAvailable()).toBe(false)
    // Replacing the damaged key would make every earlier text unreadable for good.
    expect(keychain.text).toBe(text)
  },
)

// The write succeeds, but reading back gives null, so no text is encrypted under a key that the
// next start couldn't find.
test('a keychain that forgets what it is given is none', async () => {
  const keychain: Keychain = { read: async () => null, write: async () => {} }
  expect(await createEncryption(keychain).isAvailable()).toBe(false)
})
