import type { FolderListing } from '@/bridge/shell'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { FileSystem } from './fileSystem'
import { crumbsOf } from './paths'

type Visit =
  /** `isDetour`: what was asked for is gone, this is the nearest folder that exists. */
  | { kind: 'listed'; listing: FolderListing; isDetour: boolean }
  | { kind: 'failed'; path: string; message: string }

/** Lists a folder, or the folder of a file. Null when nothing on the way to the path exists. */
const listNearest = async (files: FileSystem, wanted: string): Promise<Visit | null> => {
  let isDetour = false
  for (const { path } of crumbsOf(wanted).toReversed()) {
    try {
      return { kind: 'listed', listing: await files.listFolder(path), isDetour }
    } catch (error) {
      const found = await files.resolvePath(path, path).catch(() => null)
      if (!found || found.kind === 'folder')
        return { kind: 'failed', path, message: extractErrorMessage(error) }
      isDetour ||= found.kind === 'missing'
    }
  }
  return null
}

/** `home` is for a drive that has gone as a whole. */
export const visitFolder = async (
  files: FileSystem,
  path: string,
  home: () => Promise<string>,
): Promise<Visit> => {
  const near = await listNearest(files, path)
  if (near) return near
  const atHome = await listNearest(files, await home())
  if (atHome?.kind === 'listed') return { ...atHome, isDetour: true }
  return atHome ?? { kind: 'failed', path, message: `“${path}” no longer exists.` }
}
