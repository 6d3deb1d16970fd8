import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { onTestFinished, vi } from 'vitest'

/** Gives the test a home folder with this list of known SSH servers. Returns the list's path. */
export const stubKnownHosts = (lines: string): string => {
  const home = mkdtempSync(join(tmpdir(), 'tessarel-home-'))
  const path = join(home, '.ssh', 'known_hosts')
  mkdirSync(join(home, '.ssh'))
  writeFileSync(path, `${lines}\n`)
  vi.stubEnv('HOME', home)
  onTestFinished(() => {
    vi.unstubAllEnvs()
    rmSync(home, { recursive: true })
  })
  return path
}
