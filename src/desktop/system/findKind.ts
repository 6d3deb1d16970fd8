import type { Stats } from 'node:fs'
import { stat } from 'node:fs/promises'
import type { ResolvedPath } from '@/bridge/shell'

/** What lies at a path, links followed. Whatever can't be looked at counts as missing. */
export const findKind = async (path: string): Promise<ResolvedPath['kind']> => {
  const stats: Stats | null = await stat(path).catch(() => null)
  if (!stats) return 'missing'
  return stats.isDirectory() ? 'folder' : 'file'
}
