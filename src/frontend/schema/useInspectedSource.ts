/*
 * Joins three slices of the workbench store into one description of the source and fills in a
 * dialect, a name and an environment where the catalog or the profile is missing.
 */
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** The active connection and its catalog. A federation session has no profile. */
export const useInspectedSource = () => {
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const profile = useWorkbenchStore(findActiveProfile)
  const catalog = useWorkbenchStore((state) => state.catalog)
  // An empty database name falls back as well, because of `||`; the other two fall back only on
  // null or undefined.
  return {
    connectionId,
    profile,
    dialect: catalog?.dialect ?? 'sqlite',
    databaseName: catalog?.databaseName || 'Database',
    environment: profile?.environment ?? 'local',
  }
}
