import type { StringEncryption } from '@/desktop/desktop'
import { isRecord } from '@/shared/isRecord'
import { JsonFile } from './jsonFile'

interface SecretEntry {
  /** False only in files of earlier installs. */
  encrypted: boolean
  /** Base64. */
  value: string
}

type SecretEntries = Partial<Record<string, SecretEntry>>

const isSecretEntries = (json: unknown): json is SecretEntries => isRecord(json)

const fromBase64 = (value: string) => Buffer.from(value, 'base64')

/** Passwords and keys. On disk they are encrypted; where the system can't do that, they stay in memory. */
export class SecretStore {
  private readonly file = new JsonFile<SecretEntries>('secrets.json', {
    empty: () => ({}),
    parse: (json) => (isSecretEntries(json) ? json : null),
  })
  private readonly memoryFallbackStore = new Map<string, string>()

  constructor(private readonly encryption: StringEncryption) {}

  /** Whether anything is kept under the key, readable or not. It never makes the system ask for the keychain. */
  isKept(key: string): boolean {
    return this.memoryFallbackStore.has(key) || Boolean(this.file.read()[key])
  }

  /** Null for a secret that isn't there, and for one that can't be decrypted. */
  async getSecret(key: string): Promise<string | null> {
    // Reading may make the system ask for the keychain's password. Not for a secret that nobody has saved.
    if (!this.isKept(key)) return null
    if (!(await this.encryption.isAvailable())) return this.memoryFallbackStore.get(key) ?? null
    const entry = this.file.read()[key]
    if (!entry?.value) return null
    try {
      return entry.encrypted
        ? await this.encryption.decrypt(fromBase64(entry.value))
        : await this.readPlainEntry(key, entry.value)
    } catch {
      return null
    }
  }

  /** An empty value deletes the secret. */
  async setSecret(key: string, value: string | undefined): Promise<void> {
    if (!value) return this.deleteSecret(key)
    if (!(await this.encryption.isAvailable())) {
      this.memoryFallbackStore.set(key, value)
      return
    }
    const entry = await this.encrypt(value)
    this.file.update((entries) => ({ ...entries, [key]: entry }))
  }

  async hasSecret(key: string): Promise<boolean> {
    return Boolean(await this.getSecret(key))
  }

  deleteSecret(key: string): Promise<void> {
    return this.deleteSecrets([key])
  }

  /** All of them or, when the file can't be written, none. */
  async deleteSecrets(keys: readonly string[]): Promise<void> {
    this.file.update((entries) =>
      keys.some((key) => Object.hasOwn(entries, key))
        ? Object.fromEntries(Object.entries(entries).filter(([key]) => !keys.includes(key)))
        : entries,
    )
    for (const key of keys) this.memoryFallbackStore.delete(key)
  }

  private async encrypt(text: string): Promise<SecretEntry> {
    return { encrypted: true, value: Buffer.from(await this.encryption.encrypt(text)).toString('base64') }
  }

  /** Earlier installs stored some secrets unencrypted. Reading one encrypts it. */
  private async readPlainEntry(key: string, value: string): Promise<string> {
    const text = fromBase64(value).toString('utf8')
    try {
      const entry = await this.encrypt(text)
      this.file.update((entries) => {
        const isUnchanged = entries[key]?.encrypted === false && entries[key].value === value
        return isUnchanged ? { ...entries, [key]: entry } : entries
      })
    } catch {
      // The secret is as good as before, and the next reading tries again.
    }
    return text
  }
}
