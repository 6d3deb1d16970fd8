import { stat } from 'node:fs/promises'

/** How the file of an open connection is now. */
export type FileState = 'current' | 'changed' | 'missing'

/** What tells one file, and one version of it, from another. */
export interface FileVersion {
  id: string
  size: number
  modifiedMs: number
}

/** Undefined for a file that isn't there. */
export const readFileVersion = (path: string): Promise<FileVersion | undefined> =>
  stat(path).then(
    ({ dev, ino, size, mtimeMs }) => ({ id: `${dev}:${ino}`, size, modifiedMs: mtimeMs }),
    () => undefined,
  )
