/*
 * Previews an import for the user: which connections the file holds, which of them clash with
 * existing ones or need credentials, and where their local files are. inspectProjectFile reads and
 * validates the file, runs inspectConnection on each connection, and checks the whole payload for
 * conflicts against the given snapshot.
 */
import { listBackgrounds } from '@/backend/projects/format/projectDocument'
import { readAndValidateProjectFile, resolveLocalFile } from '@/backend/projects/read/readProjectFile'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { PortableConnection } from '@/shared/projects/portableConnection'
import type { InspectedConnection, ProjectInspection } from '@/shared/projects/projectInspection'
import { detectProjectConflicts, type ExistingItemsSnapshot, findConflict } from './conflicts'

const inspectConnection = (
  projectPath: string,
  connection: PortableConnection,
  existing: ConnectionProfile[],
): InspectedConnection => {
  // A missing authMode counts as needing credentials, since it is neither "none" nor
  // "os_integrated". An SSH tunnel needs them whatever the authMode is.
  const { sshTunnel, authMode } = connection
  const localFileResolution = resolveLocalFile(projectPath, connection)
  const conflict = findConflict(connection, existing)
  const requiresCredentials = sshTunnel !== undefined || (authMode !== 'none' && authMode !== 'os_integrated')
  // A local file resolution is what marks a connection as file-based, and it overrules the
  // credentials worked out above.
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
export const inspectProjectFile = async (
  path: string,
  existing: ExistingItemsSnapshot,
): Promise<ProjectInspection> => {
  const file = await readAndValidateProjectFile(path)
  if (!file.ok) return file
  // The payload is split off so that the result carries only the envelope and the inspected
  // connections, not the saved work itself.
  const { payload, ...envelope } = file.project
  const connections = payload.connections.map((connection) =>
    inspectConnection(file.filePath, connection, existing.connections),
  )
  const hasBackgrounds =
    listBackgrounds(payload.insights).length > 0 || payload.bundledBackgrounds !== undefined
  // The project member must follow the spread, because it replaces the full project in it.
  return {
    ...file,
    project: { ...envelope, connections, ...(hasBackgrounds && { hasCustomOrPresetBackgrounds: true }) },
    conflicts: detectProjectConflicts(payload, existing),
    localFiles: connections.flatMap((inspected) =>
      inspected.isFileBased ? [inspected.localFileResolution] : [],
    ),
  }
}
