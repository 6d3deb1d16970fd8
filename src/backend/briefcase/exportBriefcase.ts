import { replaceFile } from '@/backend/exports/replaceFile'
import type { Desktop } from '@/desktop/desktop'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { BriefcaseExportRequest, BriefcaseExportResult } from '@/shared/exports/briefcaseExport'
import { buildHtmlBriefcaseDocument } from './briefcaseDocument'
import { readBriefcaseRuntime } from './briefcaseRuntime'
import { sanitizeBriefcasePayload } from './sanitizeBriefcasePayload'

export const ensureHtmlFilename = (rawName: string): string => {
  const name = rawName
    .trim()
    .replace(/[<>:"/\\|?*\p{Cc}]+/gu, '-')
    .replace(/\.html?$/i, '')
    .replace(/-+/g, '-')
    .replace(/^-|-$/g, '')
  return `${name || 'executive-briefcase'}.html`
}

/** Asks where to, and writes the report. `runtimeFolder` is where the build has put what reports carry. */
export const exportDashboardToHtmlBriefcase = async (
  request: BriefcaseExportRequest,
  desktop: Pick<Desktop, 'pickSavePath' | 'openPath'>,
  runtimeFolder: string,
): Promise<BriefcaseExportResult> => {
  try {
    const filePath = await desktop.pickSavePath({
      title: 'Export Interactive HTML Briefcase',
      defaultPath: ensureHtmlFilename(request.defaultFilename || request.title || ''),
      filters: [{ name: 'Interactive HTML Briefcase (*.html)', extensions: ['html'] }],
    })
    if (!filePath) return { ok: false, canceled: true }
    const html = buildHtmlBriefcaseDocument(
      sanitizeBriefcasePayload(request),
      await readBriefcaseRuntime(runtimeFolder),
    )
    const byteSize = await replaceFile(filePath, (file) => file.writeFile(html))
    // The file is written, whether or not the system has a program that opens it.
    if (request.openAfterExport) desktop.openPath(filePath).catch(() => {})
    return { ok: true, filePath, byteSize }
  } catch (error) {
    return { ok: false, error: extractErrorMessage(error) }
  }
}
