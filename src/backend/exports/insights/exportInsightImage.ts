/*
 * Turns an export request into bytes and puts them in a file or on the clipboard. `prepare` checks
 * the request first and returns a function that does the costly drawing later. In between, the
 * user picks a path, so a bad request opens no dialog and a cancelled dialog draws nothing. PDFs
 * and framed pictures are drawn from the same report page, presentations are built straight from
 * the report, and SVG markup only gets a caption.
 */
import { replaceFile } from '@/backend/exports/replaceFile'
import type { FileFilter } from '@/bridge/shell'
import type { Desktop, OffscreenPages } from '@/desktop/desktop'
import { extractErrorMessage } from '@/shared/errorMessage'
import {
  type InsightExportFormat,
  type InsightExportRequest,
  type InsightExportResult,
  needsPage,
} from '@/shared/exports/insightExport'
import { svgDocument, svgElement, svgText } from '@/shared/svgMarkup'
import { encodeJpeg } from './pictures'
import { DEFAULT_EXPORT_THEME, type Report, resolveReport, safeCssHex } from './report'
import { decodeDataUrl } from './reportContent'
import { buildReportHtml } from './reportPage'
import { PAGE_SIZE } from './reportStyles'
import { buildInsightPptxBuffer } from './slideDeck'

type FileFormat = Exclude<InsightExportFormat, 'clipboard'>

const FILTERS: Record<FileFormat, FileFilter> = {
  png: { name: 'PNG Image (*.png)', extensions: ['png'] },
  jpg: { name: 'JPEG Image (*.jpg)', extensions: ['jpg', 'jpeg'] },
  svg: { name: 'SVG Vector Image (*.svg)', extensions: ['svg'] },
  pdf: { name: 'PDF Document (*.pdf)', extensions: ['pdf'] },
  pptx: { name: 'PowerPoint Presentation (*.pptx)', extensions: ['pptx'] },
}

const SETTLE_MS = 120

/**
 * Strips one known extension before adding the right one: "Sales.PNG" as jpg becomes "Sales.jpg",
 * while "v1.2" keeps its ".2".
 */
export const ensureExtension = (filename: string, format: FileFormat): string =>
  `${filename.trim().replace(/\.(?:png|jpe?g|svg|pdf|pptx)$/i, '') || 'insight'}.${format}`

const renderReportToPdfBuffer = async (report: Report, pages: OffscreenPages): Promise<Uint8Array> =>
  pages.toPdf(await buildReportHtml(report, 'paper'), { landscape: true })

const renderReportToPngBuffer = async (report: Report, pages: OffscreenPages): Promise<Uint8Array> =>
  pages.toPng(await buildReportHtml(report, 'picture'), { ...PAGE_SIZE, settleMs: SETTLE_MS })

const CAPTION = { height: 28, inset: 24, size: 11 }

/** Adds the notes on the figures below the drawing, if there are any. */
const addCaption = (svgMarkup: string, { notes, theme }: Report): string => {
  // Needs plain numbers, with the width before the height. Without a match, both are undefined and
  // the drawing is returned as it came.
  const [, width, height] = /<svg[^>]* width="([\d.]+)" height="([\d.]+)"/.exec(svgMarkup)?.map(Number) ?? []
  if (!notes || !width || !height) return svgMarkup
  const whole = { width, height: height + CAPTION.height }
  // A drawing of 400×100 becomes 400×128, with the notes at y = 114 and 352 wide. The ground comes
  // first, as later elements cover earlier ones. The slice drops an XML declaration, which can't
  // stand inside another element.
  return svgDocument(whole.width, whole.height, [
    svgElement('rect', { ...whole, fill: theme.background }),
    svgMarkup.slice(svgMarkup.indexOf('<svg')),
    svgText(notes, CAPTION.inset, height + 14, {
      size: CAPTION.size,
      fill: theme.textSecondary,
      room: width - 2 * CAPTION.inset,
    }),
  ]).svgMarkup
}

/** Refuses a bad request before the user is asked for a file. Returns the function that makes the bytes. */
const prepare = (request: InsightExportRequest, pages: OffscreenPages): (() => Promise<Uint8Array>) => {
  const { format, svgMarkup = '' } = request
  // The format may be any text at run time. `hasOwn` also refuses inherited names such as
  // "toString".
  if (format !== 'clipboard' && !Object.hasOwn(FILTERS, format)) {
    throw new Error(`Unsupported export format: ${format}`)
  }
  if (format === 'svg') {
    if (!/<svg[\s>]/i.test(svgMarkup)) throw new Error('Invalid SVG payload: missing <svg> root element.')
    return async () => Buffer.from(addCaption(svgMarkup, resolveReport(request)))
  }
  // Throws for a damaged picture, which still happens before the dialog.
  const report = resolveReport(request)
  if (!report.content) throw new Error('Nothing to export yet — add fields to render a visual first.')
  const { content, theme } = report
  // The theme may hold a colour such as "rgb(200, 200, 200)", which becomes a hex value for the
  // encoder.
  const ground = safeCssHex(theme.background) ?? DEFAULT_EXPORT_THEME.background
  // A bare picture keeps its own bytes. Anything else has to be laid out on a page first.
  const renderPng = async () =>
    content.kind === 'picture' && !needsPage(request)
      ? decodeDataUrl(content.dataUrl)
      : renderReportToPngBuffer(report, pages)
  switch (format) {
    case 'png':
    case 'clipboard':
      return renderPng
    case 'jpg':
      return async () => encodeJpeg(await renderPng(), ground)
    case 'pdf':
      return () => renderReportToPdfBuffer(report, pages)
    case 'pptx':
      return () => buildInsightPptxBuffer(report)
  }
}

/** Writes an insight or a dashboard where the user says, or to the clipboard. It never throws. */
export const exportInsightImage = async (
  request: InsightExportRequest,
  desktop: Desktop,
): Promise<InsightExportResult> => {
  try {
    const { format, defaultFilename, openAfterExport } = request
    const render = prepare(request, desktop.pages)
    if (format === 'clipboard') {
      // The length reported below is that of the PNG, before base64 makes it a third longer.
      const png = Buffer.from(await render())
      await desktop.writeClipboard({ png: png.toString('base64') })
      return { ok: true, bytesWritten: png.length }
    }
    const filePath = await desktop.pickSavePath({
      title: 'Export as',
      defaultPath: ensureExtension(defaultFilename, format),
      filters: [FILTERS[format]],
    })
    if (!filePath) return { ok: false, canceled: true }
    // Drawn in full before the file is touched, so a failure here leaves an older file as it was.
    const bytes = await render()
    const bytesWritten = await replaceFile(filePath, (file) => file.writeFile(bytes))
    // The file is written, whether or not the system has a program that opens it.
    if (openAfterExport) desktop.openPath(filePath).catch(() => {})
    return { ok: true, filePath, bytesWritten }
  } catch (error) {
    // Every awaited step is inside the try, so a failed drawing, write or clipboard ends up here
    // as a result with its message.
    return { ok: false, error: extractErrorMessage(error) }
  }
}
