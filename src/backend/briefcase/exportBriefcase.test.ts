/*
 * Exports into a temporary folder with a fake save dialog and reads the written page back, to
 * prove that odd text stays inside its element and that a failure spares an older file. Further
 * tests cover opening a report, proposing a file name and cleaning a payload field by field. Each
 * `setUp` makes a folder of its own, which matters because the runtime reader caches its sources
 * by path.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { BriefcaseExportRequest } from '@/shared/exports/briefcaseExport'
import { ensureHtmlFilename, exportDashboardToHtmlBriefcase, openHtmlBriefcase } from './exportBriefcase'
import { sanitizeBriefcasePayload } from './sanitizeBriefcasePayload'

const PNG = 'data:image/png;base64,AAAA'
const svgOf = (markup: string) => `data:image/svg+xml;base64,${btoa(markup)}`

/**
 * The title holds what could break the page: HTML characters, a closing tag, `$&`, which a string
 * replacement would expand, and a line separator. The full stop keeps the separator from being
 * trimmed off the end.
 */
const REQUEST: BriefcaseExportRequest = {
  title: `Tom & Jo's </script> $& \u2028.`,
  notes: ['Filtered: Region = North'],
  generatedAt: '2026-01-02T03:04:05.006Z',
  defaultFilename: 'report.html',
  defaultThemeMode: 'dark',
  allowThemeToggle: true,
  includeSlicers: true,
  lightTokens: {},
  darkTokens: {},
  tiles: [],
}

const setUp = () => {
  const folder = mkdtempSync(join(tmpdir(), 'briefcase-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  for (const file of ['chartLibrary.js', 'page.js']) writeFileSync(join(folder, file), '"</SCRIPT> $&"')
  // An empty file counts as missing, so even the stylesheet needs some text.
  writeFileSync(join(folder, 'page.css'), '* {}')
  const filePath = join(folder, 'report.html')
  const desktop = {
    pickSavePath: vi.fn(async (): Promise<string | null> => filePath),
  }
  return { folder, filePath, desktop, run: () => exportDashboardToHtmlBriefcase(REQUEST, desktop, folder) }
}

test('no text can leave its element, and the payload reads back as it was', async () => {
  const { filePath, run } = setUp()
  const reply = await run()
  const html = readFileSync(filePath, 'utf8')
  expect(reply).toEqual({ ok: true, filePath, byteSize: Buffer.byteLength(html) })
  // Three script elements, three closing tags: the data, the chart library and the page script.
  // Those inside the title and both bundles must not add to the count.
  expect(html.match(/<\/script/gi)).toHaveLength(3)
  expect(html).toContain('<title>Tom &amp; Jo&#39;s &lt;/script&gt;')
  const { defaultFilename, ...embedded } = REQUEST
  // The dot matches no line separator, so this finds the payload only if U+2028 was escaped.
  expect(JSON.parse(/json">(.*)<\/script>/.exec(html)![1]!)).toEqual(embedded)
})

test('a failure or a change of mind leaves the older file', async () => {
  const { folder, filePath, desktop, run } = setUp()
  writeFileSync(filePath, 'older')
  desktop.pickSavePath.mockResolvedValueOnce(null)
  expect(await run()).toEqual({ ok: false, canceled: true })
  // The canceled run read no runtime file, so nothing of this folder is cached yet and the missing
  // library is noticed.
  rmSync(join(folder, 'chartLibrary.js'))
  expect(await run()).toEqual({ ok: false, error: expect.stringContaining('could not be located') })
  expect(readFileSync(filePath, 'utf8')).toBe('older')
  writeFileSync(join(folder, 'chartLibrary.js'), 'restored')
  expect(await run()).toMatchObject({ ok: true })
})

test('a report that no program opens says so, and nothing but a report is opened', async () => {
  const desktop = { openPath: vi.fn(async () => Promise.reject(new Error('No browser'))) }
  expect(await openHtmlBriefcase('/report.html', desktop)).toEqual({ ok: false, error: 'No browser' })
  expect(await openHtmlBriefcase('/program.sh', desktop)).toMatchObject({ ok: false })
  // One call for two requests: the `.sh` path was refused before it reached the desktop.
  expect(desktop.openPath).toHaveBeenCalledOnce()
})

test.each([
  ['report.HTML', 'report.html'],
  ['a<b>:c', 'a-b-c.html'],
  ['--my report--', 'my report.html'],
  [' .html', 'executive-briefcase.html'],
])('"%s" is proposed as %s', (name, proposed) => expect(ensureHtmlFilename(name)).toBe(proposed))

/**
 * `nested(2)` is `{ next: { next: 1 } }`. With 25, the number lies at the deepest level that
 * `stripSensitiveKeysDeep` still copies.
 */
const nested = (depth: number): unknown => (depth === 0 ? 1 : { next: nested(depth - 1) })
const TILE = { id: '', title: 'Visual', visualType: 'bar', colSpan: 6, rowSpan: 1 }

// Each row gives a field, what is sent and what must be left of it. `hosts` stays where ` SQL `
// goes, since whole names are compared after trimming and lower-casing, and `exponent` must not
// pass for an event handler such as `onload`.
test.each<[keyof BriefcaseExportRequest, unknown, unknown]>([
  ['title', '  ', 'Executive Briefcase'],
  ['allowThemeToggle', 'true', undefined],
  [
    'lightTokens',
    { '--a': ' #fff ', '--b': 'red', '--c': '#fff;top:0', token: '#fff', 'my-key': '#fff' },
    { '--a': '#fff' },
  ],
  [
    'slicers',
    [{ field: 'User' }, { field: 'Area', values: ['b', 'a', 'b', ''] }],
    [{ field: 'Area', label: 'Area', values: ['b', 'a'] }],
  ],
  ['background', { dataUrl: `${PNG}"><b>` }, undefined],
  [
    'background',
    { dataUrl: PNG, opacity: 5, tint: 'sepia' },
    { dataUrl: PNG, intensity: 'balanced', blur: false, opacity: 10 },
  ],
  ['brandStamp', { name: 'Acme', logoDataUrl: svgOf('<svg onload ="x"/>') }, { name: 'Acme' }],
  [
    'brandStamp',
    { logoDataUrl: svgOf('<svg exponent="1"/>') },
    { name: '', logoDataUrl: svgOf('<svg exponent="1"/>') },
  ],
  ['brandStamp', { name: ' ', footerNote: ' ' }, undefined],
  [
    'tiles',
    [{ colSpan: '6"><h1>', heightPx: 50, source: { sql: 'SELECT 1' } }],
    [{ ...TILE, heightPx: 120 }],
  ],
  [
    'tiles',
    [{ chartOption: { series: [{ ' SQL ': 'x', hosts: 1, data: [1, String, null] }] } }],
    [{ ...TILE, chartOption: { series: [{ hosts: 1, data: [1, null] }] } }],
  ],
  ['tiles', [{ scorecard: nested(25) }], [{ ...TILE, scorecard: nested(25) }]],
  [
    'tiles',
    [{ crossFilterRows: [{ dimensions: { Host: 'db', Year: 2024 }, value: '12' }] }],
    [{ ...TILE, crossFilterRows: [{ dimensions: { Year: '2024' }, category: '', value: 0 }] }],
  ],
])('%s is cleaned: %j', (field, sent, kept) => {
  // `get` gives undefined for a field that was left out, which is what some rows expect.
  const payload = new Map(Object.entries(sanitizeBriefcasePayload({ [field]: sent })))
  expect(payload.get(field)).toEqual(kept)
})
