/*
 * Finds the local data file for imported connections, and has a sample's files put in place where
 * one is needed. The status from resolveLocalFile decides whether a path is used directly or a
 * sample pack is searched. Connections without a file are left out of the map, so the caller has
 * to expect gaps.
 */
import { resolve } from 'node:path'
import { resolveLocalFile } from '@/backend/projects/read/readProjectFile'
import { getQuickFilePath, getSamplePackSqlitePath } from '@/backend/samples/samplePack'
import { getAllSamplePacks } from '@/backend/samples/samplePacks'
import type { PortableConnection } from '@/shared/projects/portableConnection'
import { ZOZORUD_PACK_ID } from '@/shared/samples/zozorUdIds'
import { trimmed } from '@/shared/storedValues'
import type { DataFile } from './planConnections'

/**
 * Brings a pack's database and its quick files into one shape, so that one search covers both.
 */
const listSampleFiles = () =>
  getAllSamplePacks().flatMap((pack) => [
    {
      pack,
      type: 'sqlite',
      id: pack.connectionId,
      database: pack.databaseName,
      path: getSamplePackSqlitePath(pack),
    },
    ...pack.quickFiles.map((file) => ({
      pack,
      type: file.type,
      id: file.connectionId,
      database: file.name,
      path: getQuickFilePath(file),
    })),
  ])

/** A sample that was imported as a copy has another id, but still its database's name. */
const prepareSampleFile = async (connection: PortableConnection): Promise<DataFile | undefined> => {
  // Narrowed by type first, so that none of the fallbacks below can give a connection a file of
  // another type.
  const files = listSampleFiles().filter(({ type }) => type === connection.type)
  const file =
    files.find(({ id }) => id === connection.id) ??
    files.find(({ database }) => database === connection.database) ??
    files.find(({ pack }) => pack.id === ZOZORUD_PACK_ID)
  // Awaited before the path is returned, so a failure here rejects instead of yielding a path.
  await file?.pack.ensureFiles({ force: false })
  return file && { filePath: file.path, samplePackId: file.pack.slug }
}

/** By connection id: the file that the user has located, or else a sample's, or else one near the project. */
export const findDataFiles = async (
  projectPath: string,
  connections: readonly PortableConnection[],
  relinkedFilePaths: Record<string, string> = {},
): Promise<Map<string, DataFile>> => {
  // The ids come from the project file. In a Map, one like "constructor" finds nothing, while a
  // plain object would return an inherited member.
  const located = new Map(Object.entries(relinkedFilePaths))
  const find = async (connection: PortableConnection): Promise<DataFile | undefined> => {
    const path = trimmed(located.get(connection.id))
    // The user's choice is taken without a look at the disk, and a relative path is resolved
    // against the working directory.
    if (path) return { filePath: resolve(path) }
    const found = resolveLocalFile(projectPath, connection)
    if (found?.status === 'auto_reseed') return prepareSampleFile(connection)
    return found?.status === 'auto_resolved' ? { filePath: found.resolvedPath } : undefined
  }
  const files = new Map<string, DataFile>()
  // One after the other, so that two connections of the same pack don't prepare its files at the
  // same time.
  for (const connection of connections) {
    const file = await find(connection)
    if (file) files.set(connection.id, file)
  }
  return files
}
