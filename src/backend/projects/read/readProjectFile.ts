/*
 * Reads a project file from disk and finds the local data files that its connections refer to.
 * Reading goes from cheap to costly: the file's kind and size, then its first bytes, then the full
 * validation of its JSON. Expected failures are returned as values with an error code, not thrown.
 * The search for data files works from the project's own folder, so a project can be moved
 * together with its data.
 */
import { readFile, stat } from 'node:fs/promises'
import { basename, dirname, join, resolve } from 'node:path'
import { extractExtension, isPortableRelativePath } from '@/backend/projects/format/fileHint'
import { PROJECT_MAX_JSON_BYTES } from '@/backend/projects/format/projectDocument'
import { isFile } from '@/backend/stores/isFile'
import { APP_BRANDING } from '@/shared/app/branding'
import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import { readErrorCode } from '@/shared/errorCode'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { PortableConnection } from '@/shared/projects/portableConnection'
import type { LocalFileResolution, ProjectFileErrorCode } from '@/shared/projects/projectInspection'
import { PROJECT_TOO_LARGE, validateProjectFileJson } from './validateProject'

const ZIP_SIGNATURE = '504b0304'
const ARCHIVE_FORMAT = `This project uses a newer bundled archive format that requires a newer version of ${APP_BRANDING.productName}.`

export const readAndValidateProjectFile = async (path: string) => {
  const filePath = resolve(path)
  const file = { filePath, fileName: basename(filePath) }
  // Every refusal names the file, so the caller can show which one failed. The size is added only
  // once it is known.
  const refuse = (errorCode: ProjectFileErrorCode, error: string, fileSizeBytes?: number) =>
    ({ ok: false, ...file, fileSizeBytes, error, errorCode }) as const
  try {
    const stats = await stat(filePath)
    if (!stats.isFile()) return refuse('READ_ERROR', 'The selected path is not a regular file.')
    // Checked before reading, so that a huge file is never loaded into memory.
    if (stats.size > PROJECT_MAX_JSON_BYTES) return refuse('TOO_LARGE', PROJECT_TOO_LARGE, stats.size)
    const bytes = await readFile(filePath)
    // Compares the first four bytes as hex digits. A shorter file gives a shorter text and can't
    // match.
    if (bytes.toString('hex', 0, 4) === ZIP_SIGNATURE)
      return refuse('UNSUPPORTED_VERSION', ARCHIVE_FORMAT, stats.size)
    // The validator's result is spread last and decides whether the whole is a success.
    return { ...file, fileSizeBytes: stats.size, ...validateProjectFileJson(bytes.toString('utf8')) }
  } catch (error) {
    // ENOTDIR means that a part of the path is a file and not a folder, so nothing can exist below
    // it.
    return ['ENOENT', 'ENOTDIR'].includes(readErrorCode(error))
      ? refuse('NOT_FOUND', 'The selected project file could not be found.')
      : refuse('READ_ERROR', extractErrorMessage(error))
  }
}

const isSafeMatchingRegularFile = (path: string, expectedExtension: string | undefined): boolean => {
  const extension = extractExtension(basename(path))
  // Extensions are compared only if both are known. A candidate without one is judged by its
  // existence alone.
  if (extension && expectedExtension && extension !== expectedExtension.toLowerCase()) return false
  return isFile(path)
}

/** Looks for a connection's data file where its hint leads, then beside the project. Nothing for a server. */
export const resolveLocalFile = (
  projectPath: string,
  { id, name, type, database, fileHint, isSample }: PortableConnection,
): LocalFileResolution | undefined => {
  // A server has no file to look for, which differs from a file that wasn't found.
  if (!isFileBasedDataSource(type)) return undefined
  // Without a hint, the database member or else the connection's name stands in, so that the user
  // has something to recognize when relinking.
  const originalFileName = fileHint?.originalFileName ?? database ?? name
  const fileExtension = fileHint?.fileExtension ?? extractExtension(originalFileName)
  const file = {
    ...fileHint,
    connectionId: id,
    connectionName: name,
    sourceType: type,
    originalFileName,
    fileExtension,
  }
  // Samples are created again and never searched for, even if a file of that name lies beside the
  // project.
  if (isSample) return { ...file, status: 'auto_reseed' }
  // For a project in "/p" with the relative hint "data/x.csv" and the name "x.csv", this tries
  // "/p/data/x.csv" and then "/p/x.csv". Paths that aren't portable are dropped before they are
  // joined. Without a hint there are no candidates, and the user has to relink.
  const resolvedPath = (fileHint ? [fileHint.relativePathHint ?? '', `./${originalFileName}`] : [])
    .filter(isPortableRelativePath)
    .map((hint) => join(dirname(projectPath), hint))
    .find((path) => isSafeMatchingRegularFile(path, fileExtension))
  return resolvedPath
    ? { ...file, status: 'auto_resolved', resolvedPath }
    : { ...file, status: 'needs_relink' }
}
