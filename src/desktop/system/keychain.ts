import { execFile } from 'node:child_process'
import { createRequire } from 'node:module'

/** One text in the system's keychain. */
export interface Keychain {
  /** Null only when the keychain is open and holds no such text; rejects when it can't be read. */
  read(): Promise<string | null>
  write(text: string): Promise<void>
}

const UNLOCK_MS = 60_000

/**
 * On Linux the store is named because the default one falls back to the kernel's keyring, which forgets
 * everything at a restart. Some keychains hide what they hold while they are locked and ask for the password
 * only when something is written: so "nothing there" counts only after a write.
 */
const SCRIPT = `
const [, keyringPath, action] = process.argv
const { Entry } = require(keyringPath)
const entry = (account) => new Entry('Tessarel', account, { linux: { store: 'secret-service' } })
const key = entry('encryption key')
if (action === 'write') {
  key.setPassword(require('node:fs').readFileSync(0, 'utf8'))
} else {
  let text = key.getPassword()
  if (text === null) {
    entry('unlock').setPassword('unlock')
    entry('unlock').deletePassword()
    text = key.getPassword()
  }
  process.stdout.write(JSON.stringify({ text }))
}
`

/**
 * A question for the keychain's password blocks the thread that asks, and a process can't end while one of its
 * threads is blocked. So a process of its own asks, and is ended when nobody answers.
 */
const askKeychain = (action: 'read' | 'write', input: string): Promise<string> => {
  return new Promise((resolve, reject) => {
    const keyringPath = createRequire(import.meta.url).resolve('@napi-rs/keyring')
    const child = execFile(
      process.execPath,
      ['--input-type=commonjs', '--eval', SCRIPT, keyringPath, action],
      { timeout: UNLOCK_MS, killSignal: 'SIGKILL', windowsHide: true },
      (error, output) => {
        process.off('exit', end)
        if (error) reject(new Error("The system's keychain can't be used.", { cause: error }))
        else resolve(output)
      },
    )
    const end = () => child.kill('SIGKILL')
    process.on('exit', end)
    // A child that has already ended answers through its exit code.
    child.stdin?.on('error', () => {})
    child.stdin?.end(input)
  })
}

export const systemKeychain: Keychain = {
  async read() {
    const answer: { text: string | null } = JSON.parse(await askKeychain('read', ''))
    return answer.text
  },
  async write(text) {
    await askKeychain('write', text)
  },
}
