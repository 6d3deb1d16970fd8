/*
 * Tries the encryption against a real keyring daemon in a D-Bus session started for the test.
 * Starting a session sets both the bus address and the function that ends it, so a session has to
 * be ended before the next one starts. The temporary home outlives the sessions of a test, which
 * lets the keychain last from one login to the next.
 */
import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { createEncryption } from './encryption'

/**
 * `error` is set when a program can't be started; its exit code doesn't matter here.
 */
const missing = ['dbus-run-session', 'gnome-keyring-daemon'].filter(
  (program) => spawnSync(program, ['--version']).error,
)

const title = missing.length > 0 ? `a keychain (not tried without ${missing.join(' and ')})` : 'a keychain'

describe.skipIf(missing.length > 0)(title, () => {
  let home = ''
  let endSession = async () => {}

  /** A login of its own, whose keychains lie in `home`; `unlock` gives the password, as logging in does. */
  const startSession = async (unlock: boolean) => {
    const unlocking = 'printf password | gnome-keyring-daemon --unlock --components=secrets >/dev/null'
    // `cat` keeps the session alive until its input closes. The address is printed after the
    // unlocking command, so once it arrives that step is over.
    const session = spawn(
      'dbus-run-session',
      ['--', 'sh', '-c', `${unlock ? unlocking : ':'}; echo "$DBUS_SESSION_BUS_ADDRESS"; cat`],
      {
        env: { PATH: process.env.PATH, HOME: home, XDG_RUNTIME_DIR: home },
        stdio: ['pipe', 'pipe', 'ignore'],
      },
    )
    endSession = async () => {
      session.stdin.end()
      await once(session, 'exit')
    }
    const [address] = await once(session.stdout, 'data')
    vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', String(address).trim())
  }

  beforeEach(() => {
    home = mkdtempSync(join(tmpdir(), 'tessarel-keychain-'))
  })
  afterEach(async () => {
    await endSession()
    vi.unstubAllEnvs()
    rmSync(home, { recursive: true, force: true })
  })

  test('keeps the key from one login to the next, and gives it only when unlocked', async () => {
    await startSession(true)
    const bytes = await createEncryption().encrypt('secret')
    await endSession()

    // The same home without the password: the keychain is there, but locked.
    await startSession(false)
    expect(await createEncryption().isAvailable()).toBe(false)
    await endSession()

    await startSession(true)
    expect(await createEncryption().decrypt(bytes)).toBe('secret')
  })
})

test.runIf(process.platform === 'linux')('without a keychain encryption is unavailable', async () => {
  // No bus listens at this address, so no keychain can be reached.
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/nowhere')
  expect(await createEncryption().isAvailable()).toBe(false)
  vi.unstubAllEnvs()
})
