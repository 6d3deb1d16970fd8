import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { exportDashboardToHtmlBriefcase } from './exportBriefcase'

export const registerBriefcaseHandlers = (
  requests: RequestTable,
  desktop: Desktop,
  runtimeFolder: string,
): void =>
  requests.handle('insights', {
    exportHtmlBriefcase: (request) => exportDashboardToHtmlBriefcase(request, desktop, runtimeFolder),
  })
