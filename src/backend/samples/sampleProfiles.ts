/*
 * Describes the connections of a pack and of its quick files as input for the connection store.
 * Nothing is saved or created here.
 */
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { getQuickFilePath, getSamplePackSqlitePath, type QuickFile, type SamplePack } from './samplePack'

/**
 * The id is required, because the stored profile is looked up by it before saving.
 */
export type SampleProfileInput = ConnectionProfileInput & { id: string }

export const describePackConnection = (pack: SamplePack): SampleProfileInput => ({
  id: pack.connectionId,
  name: pack.name,
  type: 'sqlite',
  environment: 'local',
  database: pack.databaseName,
  filePath: getSamplePackSqlitePath(pack),
  authMode: 'none',
  isSample: true,
  samplePackId: pack.slug,
})

/**
 * Unlike the pack's own database, a quick file is opened read-only. It carries the pack's slug,
 * which ties it to its pack.
 */
export const describeQuickFileConnection = (pack: SamplePack, file: QuickFile): SampleProfileInput => ({
  id: file.connectionId,
  name: `${file.name} (Sample)`,
  type: file.type,
  environment: 'local',
  database: file.name,
  filePath: getQuickFilePath(file),
  authMode: 'none',
  readOnly: true,
  isSample: true,
  samplePackId: pack.slug,
})
