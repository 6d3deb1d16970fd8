import { listBackgrounds } from '@/backend/projects/format/projectDocument'
import { resolveLocalFile } from '@/backend/projects/read/readProjectFile'
import type { Services } from '@/backend/services'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { PortableConnection } from '@/shared/projects/portableConnection'
import type { InspectedConnection, ProjectInspection } from '@/shared/projects/projectInspection'
import { detectProjectConflicts, findConflict, readExistingLibrarySnapshot } from './conflicts'

const inspectConnection = (
  projectPath: string,
  connection: PortableConnection,
  existing: ConnectionProfile[],
): InspectedConnection => {
  const { sshTunnel, authMode } = connection
  const localFileResolution = resolveLocalFile(projectPath, connection)
  const conflict = findConflict(connection, existing)
  const requiresCredentials = sshTunnel !== undefined || (authMode !== 'none' && authMode !== 'os_integrated')
  return {
    connection,
    ...(localFileResolution
      ? { isFileBased: true, requiresCredentials: false, localFileResolution }
      : { isFileBased: false, requiresCredentials }),
    ...(conflict
      ? { conflictKind: conflict.kind, existingConnectionName: conflict.profile.name }
      : { conflictKind: null }),
  }
}

/** What an import of the file would meet. Nothing is written. */
export const inspectProjectFile = async (services: Services, path: string): Promise<ProjectInspection> => {
  const file = await services.worksheetStore.readProject(path)
  if (!file.ok) return file
  const { payload, ...envelope } = file.project
  const existing = await readExistingLibrarySnapshot(services)
  const connections = payload.connections.map((connection) =>
    inspectConnection(file.filePath, connection, existing.connections),
  )
  const hasBackgrounds =
    listBackgrounds(payload.insights).length > 0 || payload.bundledBackgrounds !== undefined
  return {
    ...file,
    project: { ...envelope, connections, ...(hasBackgrounds && { hasCustomOrPresetBackgrounds: true }) },
    conflicts: detectProjectConflicts(payload, existing),
    localFiles: connections.flatMap((inspected) =>
      inspected.isFileBased ? [inspected.localFileResolution] : [],
    ),
  }
}
