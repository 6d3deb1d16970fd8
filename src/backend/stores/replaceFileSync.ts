import { rmSync, writeFileSync } from 'node:fs'
import { putInPlace } from '@/desktop/system/durableFolder'

/** A crash or a full disk leaves no half file at the path. */
export const replaceFileSync = (path: string, content: string | Buffer): void => {
  const temporary = `${path}.tmp`
  try {
    writeFileSync(temporary, content, { mode: 0o600, flush: true })
    putInPlace(temporary, path)
  } finally {
    rmSync(temporary, { force: true })
  }
}
