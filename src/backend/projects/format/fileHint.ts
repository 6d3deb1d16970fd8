import { fileNameOf } from '@/shared/fileNameOf'
import type { PortableFileHint } from '@/shared/projects/portableConnection'
import { withoutAbsent } from '@/shared/storedValues'

const MAX_PARENT_STEPS = 3

const isDotSegment = (name: string): boolean => name === '.' || name === '..'

/** Empty when the path ends in no name. Paths may be another system's, so that `node:path` is of no use. */
export const extractBaseName = (filePath: string): string => {
  const name = fileNameOf(filePath.replace(/[/\\]+$/, ''))
  return isDotSegment(name) ? '' : name
}

/** In lower case, without the dot. ".env" has none. */
export const extractExtension = (fileName: string): string | undefined => {
  const dot = fileName.lastIndexOf('.')
  return (dot > 0 && fileName.slice(dot + 1).toLowerCase()) || undefined
}

const parseAbsolutePath = (rawPath: string): { root: string; segments: string[] } | undefined => {
  const path = rawPath.trim().replaceAll('\\', '/')
  const root = /^(?:[a-z]:)?\//i.exec(path)?.[0]
  if (!root || path.includes('\0')) return undefined
  const segments: string[] = []
  for (const segment of path.slice(root.length).split('/')) {
    if (segment === '..') segments.pop()
    else if (segment && segment !== '.') segments.push(segment)
  }
  return { root: root.toLowerCase(), segments }
}

/** Only for a file near the project: a longer way would tell how this machine's folders are named. */
export const computePortableRelativePathHint = (filePath: string, projectDir: string): string | undefined => {
  const [file, folder] = [filePath, projectDir].map(parseAbsolutePath)
  if (!file || !folder || file.root !== folder.root) return undefined
  const fold = (name?: string) => (file.root === '/' ? name : name?.toLowerCase())
  const parting = folder.segments.findIndex((name, index) => fold(name) !== fold(file.segments[index]))
  if (parting === 0) return undefined
  const shared = parting < 0 ? folder.segments.length : parting
  const steps = folder.segments.length - shared
  const below = file.segments.slice(shared)
  if (steps > MAX_PARENT_STEPS || below.length === 0) return undefined
  return ('../'.repeat(steps) || './') + below.join('/')
}

/** Any other form could name any file of the machine, or a share that is contacted by merely looking for it. */
export const isPortableRelativePath = (hint: string): boolean => {
  const start = new RegExp(`^(?:\\./|(?:\\.\\./){1,${MAX_PARENT_STEPS}})`).exec(hint)?.[0]
  // Windows drops the dots and blanks at the end of a name, which would make ".. " a step up.
  const isPlainName = (name: string) => /[^. ]/.test(name) && !/[\\:\0]/.test(name)
  return start !== undefined && hint.slice(start.length).split('/').every(isPlainName)
}

export interface FileHintOptions {
  /** Absent in a preview. */
  projectDir?: string
  fileSizeBytes?: number
}

export const buildPortableFileHint = (
  filePath: string,
  { projectDir, fileSizeBytes }: FileHintOptions,
): PortableFileHint | undefined => {
  const originalFileName = extractBaseName(filePath)
  if (!originalFileName) return undefined
  return withoutAbsent({
    originalFileName,
    relativePathHint: projectDir ? computePortableRelativePathHint(filePath, projectDir) : undefined,
    fileExtension: extractExtension(originalFileName),
    fileSizeBytes,
  })
}
