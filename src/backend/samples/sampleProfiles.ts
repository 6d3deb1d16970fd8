import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { ZOZORUD_PACK_ID } from '@/shared/samples/zozorUdIds'
import { getQuickFilePath, type QuickFile } from './quickFiles'
import { getSamplePackSqlitePath, type SamplePack } from './samplePack'

export const describePackConnection = (pack: SamplePack): ConnectionProfileInput => ({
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

export const describeQuickFileConnection = (file: QuickFile): ConnectionProfileInput => ({
  id: file.connectionId,
  name: `${file.name} (Sample)`,
  type: file.type,
  environment: 'local',
  database: file.name,
  filePath: getQuickFilePath(file),
  authMode: 'none',
  readOnly: true,
  isSample: true,
  samplePackId: ZOZORUD_PACK_ID,
})
