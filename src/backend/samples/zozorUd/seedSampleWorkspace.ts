import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { isDamagedDatabase, readSqliteUserVersion, removeDatabase } from '@/backend/samples/kit/sqliteFile'
import { getSamplesDir } from '@/backend/samples/samplesDir'
import { extractErrorMessage } from '@/shared/errorMessage'
import { createSampleCsv, createSampleExcel, holdsFirstTargets } from './companionFiles'
import { createSalesSqlite, SAMPLE_DB_SCHEMA_VERSION } from './createSalesSqlite'

interface SampleWorkspacePaths {
  workspaceDir: string
  sqlitePath: string
  excelPath: string
  csvPath: string
}

const getPaths = (): SampleWorkspacePaths => {
  const workspaceDir = getSamplesDir()
  return {
    workspaceDir,
    sqlitePath: join(workspaceDir, 'ZozorUD.sqlite'),
    excelPath: join(workspaceDir, 'Q4_Targets.xlsx'),
    csvPath: join(workspaceDir, 'regions.csv'),
  }
}

/**
 * Writes what is missing or outdated, or with `force` everything anew. It never pauses, so that no other call
 * meets half-written files.
 */
export const seedSampleWorkspace = ({ force = false } = {}): SampleWorkspacePaths => {
  const paths = getPaths()
  const { sqlitePath, excelPath, csvPath } = paths
  if (force || readSqliteUserVersion(sqlitePath) < SAMPLE_DB_SCHEMA_VERSION) {
    buildSalesSqlite(sqlitePath, force)
  }
  if (force || !existsSync(excelPath) || holdsFirstTargets(excelPath)) createSampleExcel(excelPath)
  if (force || !existsSync(csvPath)) createSampleCsv(csvPath)
  return paths
}

/** A damaged file can't be repaired. Replacing it loses its content, so the user must ask for that. */
const buildSalesSqlite = (path: string, force: boolean): void => {
  try {
    createSalesSqlite(path)
  } catch (error) {
    if (!isDamagedDatabase(error)) throw error
    if (!force) {
      throw new Error(`${extractErrorMessage(error)}. Reset the sample to build it anew.`, { cause: error })
    }
    removeDatabase(path)
    createSalesSqlite(path)
  }
}
