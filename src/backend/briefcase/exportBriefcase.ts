/*
 * Writes a dashboard as one self-contained HTML page and opens such pages later. An export asks
 * for a path, cleans the request, reads the styles and scripts, builds the page in memory and
 * hands it to `replaceFile`. The title, the payload and the scripts each get the escaping that
 * their place in the page needs. Exporting and opening both turn an exception into `{ ok: false,
 * error }`, so callers must look at the reply.
 */
import { randomBytes } from 'node:crypto'
import { replaceFile } from '@/backend/exports/replaceFile'
import type { Desktop } from '@/desktop/desktop'
import { extractErrorMessage } from '@/shared/errorMessage'
import { escapeHtml } from '@/shared/escapeHtml'
import type { BriefcaseExportRequest, BriefcaseExportResult } from '@/shared/exports/briefcaseExport'
import type { BriefcasePayload } from '@/shared/exports/briefcasePayload'
import type { Outcome } from '@/shared/outcome'
import { type BriefcaseRuntime, readBriefcaseRuntime } from './briefcaseRuntime'
import { sanitizeBriefcasePayload } from './sanitizeBriefcasePayload'

const resolveNonce = (): string => randomBytes(16).toString('base64')

/** JSON that can hold no closing tag, comment or entity, and reads back the same. */
const safeJsonForHtmlScript = (value: unknown): string =>
  JSON.stringify(value).replace(
    /[<>&\u2028\u2029]/g,
    (character) => `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )

/**
 * An HTML parser ends a script at the first closing tag, even one inside a JavaScript string. With
 * the backslash the string keeps its meaning and the element stays open.
 */
const neutralizeInlineScriptClosingTags = (script: string): string =>
  script.replace(/<\/script/gi, '<\\/script')

/** One page that needs nothing outside itself, and may run nothing but its own two scripts. */
const buildHtmlBriefcaseDocument = (payload: BriefcasePayload, runtime: BriefcaseRuntime): string => {
  // The policy and both script elements must carry the same nonce, or the browser won't run them.
  // The JSON element needs none, as it is data and isn't run.
  const nonce = resolveNonce()
  const policy = [
    "default-src 'none'",
    `script-src 'nonce-${nonce}'`,
    "style-src 'unsafe-inline'",
    'img-src data:',
    "connect-src 'none'",
    'font-src data:',
  ].join('; ')
  const script = (text: string) =>
    `  <script nonce="${nonce}">${neutralizeInlineScriptClosingTags(text)}</script>`
  // Scripts run in page order: the root and the data are there before the chart library, and that
  // runs before the page script.
  return [
    '<!doctype html>',
    '<html lang="en">',
    '<head>',
    '  <meta charset="utf-8" />',
    '  <meta name="viewport" content="width=device-width, initial-scale=1" />',
    `  <meta http-equiv="Content-Security-Policy" content="${policy};" />`,
    `  <title>${escapeHtml(payload.title)}</title>`,
    `  <style>${runtime.styles}</style>`,
    '</head>',
    '<body>',
    '  <div id="briefcase-root"></div>',
    `  <script id="briefcase-data" type="application/json">${safeJsonForHtmlScript(payload)}</script>`,
    script(runtime.chartLibrary),
    script(runtime.script),
    '</body>',
    '</html>',
  ].join('\n')
}

export const ensureHtmlFilename = (rawName: string): string => {
  // The extension goes before the hyphens are tidied, so `a-.html` ends as `a.html`. Runs shrink
  // to one hyphen first, which is why removing a single one at each end is enough.
  const name = rawName
    .trim()
    .replace(/[<>:"/\\|?*\p{Cc}]+/gu, '-')
    .replace(/\.html?$/i, '')
    .replace(/-+/g, '-')
    .replace(/^-|-$/g, '')
  return `${name || 'executive-briefcase'}.html`
}

/** In the system's browser. */
export const openHtmlBriefcase = async (
  filePath: string,
  desktop: Pick<Desktop, 'openPath'>,
): Promise<Outcome> => {
  try {
    // The request comes from the page, which may open nothing but reports.
    if (!/\.html$/i.test(filePath)) throw new Error('This is no exported report.')
    await desktop.openPath(filePath)
    return { ok: true }
  } catch (error) {
    return { ok: false, error: extractErrorMessage(error) }
  }
}

/** Asks where to, and writes the report. `runtimeFolder` is where the build has put what reports carry. */
export const exportDashboardToHtmlBriefcase = async (
  request: BriefcaseExportRequest,
  desktop: Pick<Desktop, 'pickSavePath'>,
  runtimeFolder: string,
): Promise<BriefcaseExportResult> => {
  try {
    const filePath = await desktop.pickSavePath({
      title: 'Export Interactive HTML Briefcase',
      defaultPath: ensureHtmlFilename(request.defaultFilename || request.title || ''),
      filters: [{ name: 'Interactive HTML Briefcase (*.html)', extensions: ['html'] }],
    })
    // Canceling is no failure, so the reply carries no error text.
    if (!filePath) return { ok: false, canceled: true }
    // The whole page is built before the target is touched, so a missing runtime file or tile
    // leaves an older report as it was.
    const html = buildHtmlBriefcaseDocument(
      sanitizeBriefcasePayload(request),
      await readBriefcaseRuntime(runtimeFolder),
    )
    const byteSize = await replaceFile(filePath, (file) => file.writeFile(html))
    return { ok: true, filePath, byteSize }
  } catch (error) {
    return { ok: false, error: extractErrorMessage(error) }
  }
}
