import type { Stats } from 'node:fs'
import { stat } from 'node:fs/promises'

/** How the file of an open connection is now. */
export type FileState = 'current' | 'changed' | 'missing'

/** By which a file can be known again. Undefined for one that isn't there. */
export const readFileMark = (path: string, mark: (stats: Stats) => string): Promise<string | undefined> =>
  stat(path).then(mark, () => undefined)
