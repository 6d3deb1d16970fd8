/*
 * Builds what the Sample Library shows of packs and quick files from their definitions, the saved
 * connections and the files on disk. The disk is looked at on each call, so a deleted file shows
 * at once.
 */
import { existsSync, statSync } from 'node:fs'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { SampleQuickFile } from '@/shared/samples/sampleLibraryListing'
import type { SamplePackSummary, SampleStatus } from '@/shared/samples/samplePackSummary'
import { getQuickFilePath, getSamplePackSqlitePath, type SamplePack } from './samplePack'

/** What a status depends on, beside the file. */
interface SampleConnections {
  saved: readonly ConnectionProfile[]
  activeConnectionId?: string
}

const derivePackStatus = (
  connectionId: string,
  filePath: string,
  { saved, activeConnectionId }: SampleConnections,
): SampleStatus => {
  // The active connection wins without a look at the disk. Otherwise both a saved connection and
  // its file are needed: if the file was deleted, the status falls back to ready.
  if (connectionId === activeConnectionId) return 'active'
  return saved.some(({ id }) => id === connectionId) && existsSync(filePath) ? 'created' : 'ready'
}

/**
 * Takes the functions and the inner fields out of the pack, so that the card holds just what a
 * summary may pass on.
 */
export const buildPackSummary = (
  { databaseName, quickFiles, ensureFiles, seedFactoryItems, ...card }: SamplePack,
  connections: SampleConnections,
): SamplePackSummary => {
  const path = getSamplePackSqlitePath(card)
  return {
    ...card,
    status: derivePackStatus(card.connectionId, path, connections),
    fileSizeBytes: statSync(path, { throwIfNoEntry: false })?.size,
    lastConnectedAt: connections.saved.find(({ id }) => id === card.connectionId)?.lastConnectedAt,
  }
}

export const buildQuickFiles = (pack: SamplePack, connections: SampleConnections): SampleQuickFile[] =>
  pack.quickFiles.map((file) => {
    // The alias serves for finding the file and is left out of the listing.
    const { alias, ...shown } = file
    const status = derivePackStatus(file.connectionId, getQuickFilePath(file), connections)
    return { id: file.connectionId, ...shown, status }
  })
