import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { replaceFile } from '@/backend/exports/replaceFile'
import type { Desktop } from '@/desktop/desktop'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { BriefcaseExportRequest, BriefcaseExportResult } from '@/shared/exports/briefcaseExport'
import { type BriefcaseRuntime, buildHtmlBriefcaseDocument } from './briefcaseDocument'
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

const readRuntime = async (folder: string): Promise<BriefcaseRuntime> => {
  const read = async (name: string, file: string) => {
    const path = join(folder, file)
    const text = (await readFile(path, 'utf8').catch(() => '')).trim()
    if (!text) throw new Error(`Offline ${name} bundle (${file}) could not be located. Checked: ${path}`)
    return text
  }
  return {
    chartLibrary: await read('ECharts', 'chartLibrary.js'),
    script: await read('page', 'page.js'),
    styles: await read('style', 'page.css'),
  }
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
      await readRuntime(runtimeFolder),
    )
    const byteSize = await replaceFile(filePath, (file) => file.writeFile(html))
    // The file is written, whether or not the system has a program that opens it.
    if (request.openAfterExport) desktop.openPath(filePath).catch(() => {})
    return { ok: true, filePath, byteSize }
  } catch (error) {
    return { ok: false, error: extractErrorMessage(error) }
  }
}
