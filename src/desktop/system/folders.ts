/*
 * Lists and creates folders and works out what a typed path leads to. Listing and creating pass
 * their failures through one function that turns error codes into sentences and keeps the original
 * error as the cause. Resolving doesn't fail over a path that can't be looked at, but reports it
 * as missing.
 */
import { mkdir, readdir, stat } from 'node:fs/promises'
import { homedir } from 'node:os'
import { dirname, join, resolve } from 'node:path'
import type { FolderEntry, FolderListing, ResolvedPath } from '@/bridge/shell'
import { readErrorCode } from '@/shared/errorCode'
import { extractErrorMessage } from '@/shared/errorMessage'
import { findKind } from './findKind'
import { parseTypedPath } from './typedPath'

/** More at once would be no faster, but would keep everything else waiting. */
const LOOKED_AT_TOGETHER = 64

/** In no order; links as what they lead to. Entries that can't be looked at are left out. */
export const listFolder = async (path: string): Promise<FolderListing> => {
  // Made absolute first, so the paths of the entries built from it are absolute as well.
  const folder = resolve(path)
  const names = await readdir(folder).catch((error) => {
    throw explain(error, folder)
  })
  const entries: FolderEntry[] = []
  for (let start = 0; start < names.length; start += LOOKED_AT_TOGETHER) {
    const some = names.slice(start, start + LOOKED_AT_TOGETHER)
    // A failure becomes null for that one name, so a broken link can't reject its whole batch. 150
    // names are looked at in batches of 64, 64 and 22.
    const found = await Promise.all(some.map((name) => readEntry(folder, name).catch(() => null)))
    entries.push(...found.filter((entry) => entry !== null))
  }
  return { path: folder, entries }
}

export const resolvePath = async (typed: string, folder: string): Promise<ResolvedPath> => {
  const path = parseTypedPath(typed, folder, homedir(), process.platform)
  // The parent is looked at too, because a missing file can still be written if its folder exists.
  const [kind, parentKind] = await Promise.all([findKind(path), findKind(dirname(path))])
  return { path, kind, parentExists: parentKind === 'folder' }
}

export const createFolder = async (path: string): Promise<void> => {
  await mkdir(path).catch((error) => {
    // Only this code is about the new folder itself. Other failures are put down to its parent: a
    // missing `a` in `a/b` is reported as `a`.
    if (readErrorCode(error) === 'EEXIST') throw new Error(`"${path}" exists already.`, { cause: error })
    throw explain(error, dirname(path))
  })
}

const readEntry = async (folder: string, name: string): Promise<FolderEntry | null> => {
  const path = join(folder, name)
  // `stat` follows links, so size and time are those of the target.
  const stats = await stat(path)
  const isFolder = stats.isDirectory()
  // Sockets, devices and the like are neither, and are left out of the listing.
  if (!isFolder && !stats.isFile()) return null
  return {
    name,
    path,
    kind: isFolder ? 'folder' : 'file',
    size: isFolder ? 0 : stats.size,
    modifiedAt: stats.mtime.toISOString(),
    hidden: name.startsWith('.'),
  }
}

const explain = (error: unknown, path: string): Error => {
  switch (readErrorCode(error)) {
    case 'ENOENT':
      return new Error(`The folder "${path}" doesn't exist.`, { cause: error })
    case 'EACCES':
    case 'EPERM':
      return new Error(`You have no permission for "${path}".`, { cause: error })
    case 'ENOTDIR':
      return new Error(`"${path}" is no folder.`, { cause: error })
    default:
      return new Error(`"${path}" can't be used: ${extractErrorMessage(error)}`, { cause: error })
  }
}
