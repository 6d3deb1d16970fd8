import { useEffect, useState } from 'react'
import { workbench } from '@/frontend/shell/workbench'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ProjectExportPreview, ProjectExportPreviewRequest } from '@/shared/projects/projectExport'

const lastUsed = ({ lastConnectedAt, updatedAt }: ConnectionProfile): number =>
  Date.parse(lastConnectedAt ?? updatedAt) || 0

/** The one in use, else the user's own that was used last. */
export const pickInitialConnection = (
  connections: readonly ConnectionProfile[],
  activeConnectionId: string | null,
): ConnectionProfile | undefined =>
  connections.find(({ id }) => id === activeConnectionId) ??
  connections.filter(({ isSample }) => !isSample).toSorted((a, b) => lastUsed(b) - lastUsed(a))[0] ??
  connections[0]

/** The last preview stays until the next arrives. A failed one shows nothing; saving will report why. */
export const useExportPreview = (request: ProjectExportPreviewRequest) => {
  const [answer, setAnswer] = useState<{
    request: ProjectExportPreviewRequest
    preview?: ProjectExportPreview
  }>()
  useEffect(() => {
    let isLatest = true
    void workbench.project
      .exportPreview(request)
      .catch(() => undefined)
      .then((preview) => isLatest && setAnswer({ request, preview }))
    return () => {
      isLatest = false
    }
  }, [request])
  return { preview: answer?.preview, isLoading: answer?.request !== request }
}
