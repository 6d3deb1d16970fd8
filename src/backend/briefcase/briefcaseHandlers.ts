/*
 * Answers two requests from the `insights` group: one exports a report with the runtime folder
 * given at registration, the other opens an exported report by its path.
 */
import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { exportDashboardToHtmlBriefcase, openHtmlBriefcase } from './exportBriefcase'

export const registerBriefcaseHandlers = (
  requests: RequestTable,
  desktop: Desktop,
  runtimeFolder: string,
): void =>
  requests.handle('insights', {
    exportHtmlBriefcase: (request) => exportDashboardToHtmlBriefcase(request, desktop, runtimeFolder),
    openHtmlBriefcase: (filePath) => openHtmlBriefcase(filePath, desktop),
  })
