import { existsSync } from 'node:fs'
import type { Desktop } from '@/desktop/desktop'
import type { WorksheetExportRequest, WorksheetExportResult } from '@/shared/worksheets/worksheetExport'

export const hasAppleNumbersInstalled = (): boolean =>
  process.platform === 'darwin' &&
  ['/Applications/Numbers.app', '/System/Applications/Numbers.app'].some(existsSync)

/** Opens an exported file if the user wants that, and adds whether it worked. Without Numbers, the default program is used. */
export const openExportedFile = async (
  desktop: Desktop,
  { openAfterExport, openInNumbers }: WorksheetExportRequest,
  result: WorksheetExportResult,
): Promise<WorksheetExportResult> => {
  if (!result.ok || !(openAfterExport || openInNumbers)) return result
  const { filePath } = result
  const opening =
    openInNumbers && hasAppleNumbersInstalled()
      ? desktop.openPathIn('Numbers', filePath).catch(() => desktop.openPath(filePath))
      : desktop.openPath(filePath)
  const openedExternalApp = await opening.then(
    () => true,
    () => false,
  )
  return { ...result, openedExternalApp }
}
