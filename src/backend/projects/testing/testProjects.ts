/*
 * Provides small records and a back end with a project folder for tests of saving and importing.
 * The records refer to each other by id: the query, the insight and the workbook belong to
 * connection "c", and the insight draws on query "q". The functions of startProjects share one
 * file path, so each write replaces what an earlier save left there.
 */
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { ProjectFileDocument } from '@/backend/projects/format/projectDocument'
import { getStorageDir } from '@/backend/stores/storageDir'
import { createTestPage } from '@/backend/testing/createTestPage'
import type { SaveProjectRequest } from '@/shared/projects/projectExport'
import type { ProjectImportRequest } from '@/shared/projects/projectImport'

export const SERVER = {
  id: 'c',
  name: 'Sales',
  type: 'postgres',
  environment: 'local',
  host: 'db1',
  database: 'sales',
} as const
export const QUERY = { id: 'q', connectionId: 'c', name: 'Orders', kind: 'sql', sql: 'SELECT 1' } as const
/**
 * The snapshots repeat the name and the SQL of QUERY, so change them together.
 */
export const SOURCE = {
  kind: 'saved_query',
  savedQueryId: 'q',
  nameSnapshot: 'Orders',
  sqlSnapshot: 'SELECT 1',
} as const
export const INSIGHT = {
  id: 'i',
  connectionId: 'c',
  name: 'Bars',
  visualType: 'bar',
  source: SOURCE,
} as const
export const WORKBOOK = { id: 'w', connectionId: 'c', name: 'Model', sheets: [{ cells: {} }] }

/** As someone might write it by hand. */
export const projectText = (payload: object = {}, envelope: object = {}): string =>
  JSON.stringify({
    format: 'ombrith-project',
    schemaVersion: 1,
    credentialsIncluded: false,
    payload: { connections: [SERVER], ...payload },
    ...envelope,
  })

/** A back end, and a folder for project files. Call `isolateStorage` first. */
export const startProjects = () => {
  const page = createTestPage()
  // The random suffix gives every call its own folder, beside the storage folder and not in it.
  const folder = mkdtempSync(join(getStorageDir(), '..', 'projects-'))
  const filePath = join(folder, 'work.omproj')
  const { project } = page.workbench
  const write = (payload: object, envelope?: object): string => {
    writeFileSync(filePath, projectText(payload, envelope))
    return filePath
  }
  return {
    ...page,
    folder,
    filePath,
    write,
    read: (): ProjectFileDocument => JSON.parse(readFileSync(filePath, 'utf8')),
    // The request is spread last, so a test can replace the connections or the path. A save to
    // another path isn't seen by read.
    save: (request: Partial<SaveProjectRequest> = {}) =>
      project.saveProjectAs({ connectionIds: ['c'], filePath, ...request }),
    bringIn: (payload: object, conflictMode?: ProjectImportRequest['conflictMode']) =>
      project.importProject({ filePath: write(payload), conflictMode }),
  }
}
