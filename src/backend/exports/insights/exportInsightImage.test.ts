/*
 * Runs whole exports against a test desktop and looks at what lands in the file or on the
 * clipboard. `exportAs` queues the path that the save dialog will return, and `bytesOf` also
 * expects success and reads the file. On top of these, `pageOf` gives the HTML of a report and
 * `deckOf` unpacks the slides of a presentation. The tables have cells named after their row and
 * column, so a test can tell exactly where a table was cut.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import sharp from 'sharp'
import { describe, expect, test } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { createTestDesktop } from '@/desktop/testing/testDesktop'
import { openZipArchive } from '@/providers/localFiles/workbook/zipArchive'
import type { ExportSummaryTable, InsightExportRequest } from '@/shared/exports/insightExport'
import { ensureExtension, exportInsightImage } from './exportInsightImage'

isolateStorage()

/**
 * Fully transparent, so the JPEG test can see the ground through it, and square, so the deck tests
 * notice any stretching.
 */
const SQUARE = await sharp({ create: { width: 8, height: 8, channels: 4, background: '#0000' } })
  .png()
  .toBuffer()
const toDataUrl = (png: Buffer) => `data:image/png;base64,${png.toString('base64')}`
const dataUrl = toDataUrl(SQUARE)
/**
 * Only the size matters here: it decides whether a detailed picture can still be read or gives way
 * to its table.
 */
const drawnAt = async ([width, height]: readonly [number, number]) =>
  toDataUrl(
    await sharp({ create: { width, height, channels: 3, background: '#000' } })
      .png()
      .toBuffer(),
  )
const CARD = { label: 'Sales', value: '12' }
const STAMP = { name: 'Smith & Sons', hideTessarelWatermark: false }

/**
 * The viewBox is twice as wide as high, so a logo that keeps its shape measures 0.52×0.26 inches
 * on a slide.
 */
const svgLogo = (attribute = '') =>
  `data:image/svg+xml;base64,${btoa(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 2" ${attribute}/>`)}`

/**
 * Row 2, column 3 holds "r2c3", its heading is "headc3" and its total "sumc3".
 */
const tableOf = (rows: number, columns: number): ExportSummaryTable => {
  const cells = (name: string) => Array.from({ length: columns }, (_, column) => `${name}c${column + 1}`)
  const body = Array.from({ length: rows }, (_, row) => cells(`r${row + 1}`))
  return { headers: cells('head'), rows: body, totalsRow: cells('sum') }
}

/**
 * Choices are taken in the order they were queued. A test that queues null first therefore gets a
 * cancelled dialog, and the path pushed here stays for the next export.
 */
const exportAs = async (request: Partial<InsightExportRequest>, desktop = createTestDesktop()) => {
  const filePath = join(getStorageDir(), 'exported')
  desktop.choices.push(filePath)
  const sent = { format: 'png' as const, defaultFilename: 'Sales', notes: [], ...request }
  const result = await exportInsightImage(sent, desktop)
  return { result, filePath, calls: desktop.calls }
}

const bytesOf = async (request: Partial<InsightExportRequest>) => {
  const { result, filePath } = await exportAs(request)
  const bytes = readFileSync(filePath)
  expect(result).toEqual({ ok: true, filePath, bytesWritten: bytes.length })
  return bytes
}

// Only a known extension is replaced, in any case of letters. The ".2" of "v1.2" is part of the
// name, and a name with nothing left becomes "insight".
test.each([
  ['Sales.PNG', 'jpg', 'Sales.jpg'],
  [' ', 'pdf', 'insight.pdf'],
  ['.pptx', 'pptx', 'insight.pptx'],
  ['v1.2', 'svg', 'v1.2.svg'],
] as const)('%j as %s is proposed as %s', (name, format, proposed) => {
  expect(ensureExtension(name, format)).toBe(proposed)
})

// The empty list of calls shows that no save dialog was opened. JSON.parse lets a format through
// that the type would forbid, and an SVG given as the picture counts as no content at all.
test.each<[Partial<InsightExportRequest>, string]>([
  [JSON.parse('{ "format": "html_briefcase" }'), 'Unsupported export format: html_briefcase'],
  [{ format: 'svg', svgMarkup: '<g/>' }, 'Invalid SVG payload: missing <svg> root element.'],
  [{ dataUrl: svgLogo(), kpiCards: [] }, 'Nothing to export yet — add fields to render a visual first.'],
  [{ dataUrl: 'data:image/png;base64, ' }, 'PNG image payload is empty.'],
  [{ dataUrl: 'data:image/png;base64,=' }, 'Failed to decode base64 PNG image data.'],
  [{ format: 'pdf', dataUrl: `${dataUrl}"><h1>` }, 'Failed to decode base64 PNG image data.'],
])('refused before a file is asked for (%#)', async (request, error) => {
  expect(await exportAs(request)).toMatchObject({ result: { ok: false, error }, calls: [] })
})

test('a bare picture is written as it came, and opened on request', async () => {
  // Equal bytes mean that the PNG was neither drawn on a page nor encoded anew.
  expect(await bytesOf({ dataUrl })).toEqual(SQUARE)
  const { calls, filePath } = await exportAs({ dataUrl, openAfterExport: true })
  expect(calls.at(-1)).toEqual(['openPath', filePath])
})

test('a drawing has its notes below it', async () => {
  const svgMarkup = '<svg xmlns="http://www.w3.org/2000/svg" width="400" height="100"><g/></svg>'
  const svg = String(await bytesOf({ format: 'svg', svgMarkup, notes: ['Region: A & B'] }))
  // The caption adds 28 to the height of 100. The drawing must be closed before the note begins,
  // or the note would be part of it.
  expect(svg).toMatch(/height="128".*<g\/><\/svg>.*Region: A &amp; B/s)
})

test('a JPEG of a see-through picture has the ground of the theme', async () => {
  const jpeg = await bytesOf({ format: 'jpg', dataUrl, themeColors: { background: 'rgb(200, 200, 200)' } })
  // The first three raw bytes are the red, green and blue of the first pixel.
  expect([...(await sharp(jpeg).raw().toBuffer()).subarray(0, 3)]).toEqual([200, 200, 200])
})

test('a cancelled dialog writes nothing, and a failure leaves the older file', async () => {
  const desktop = createTestDesktop()
  // This null is first in the queue, ahead of the path that `exportAs` adds.
  desktop.choices.push(null)
  const { result, filePath } = await exportAs({ dataUrl }, desktop)
  expect([result, existsSync(filePath)]).toEqual([{ ok: false, canceled: true }, false])

  writeFileSync(filePath, 'older')
  // The page fails before the file is replaced, which is why the older content must survive.
  desktop.pages.toPdf = () => Promise.reject(new Error('No browser.'))
  expect((await exportAs({ format: 'pdf', dataUrl }, desktop)).result).toEqual({
    ok: false,
    error: 'No browser.',
  })
  expect(readFileSync(filePath, 'utf8')).toBe('older')
})

test('the clipboard needs no file, and its refusal is a failure', async () => {
  // The clipboard write is the only call, so no dialog was shown. The length counts the bytes of
  // the PNG, not its longer base64 text.
  expect(await exportAs({ format: 'clipboard', dataUrl })).toMatchObject({
    result: { ok: true, bytesWritten: SQUARE.length },
    calls: [['writeClipboard', { png: SQUARE.toString('base64') }]],
  })
  // A copy with one method replaced, so that only the clipboard fails.
  const unfocused = {
    ...createTestDesktop(),
    writeClipboard: () => Promise.reject(new Error('Not focused.')),
  }
  const { result } = await exportAs({ format: 'clipboard', dataUrl }, unfocused)
  expect(result).toEqual({ ok: false, error: 'Not focused.' })
})

describe('the report page', () => {
  // The test desktop hands back the HTML it was given, so the "PDF" can be searched as text.
  const pageOf = async (request: Partial<InsightExportRequest>) =>
    String(await bytesOf({ format: 'pdf', ...request }))

  // A blank name drops the whole stamp, its footer note included: `[^S]*` allows no "Secret"
  // before the signature. In the last case, the lookahead forbids the product's name anywhere
  // after the brand on that line.
  test.each([
    [undefined, /Generated with Tessarel<.*>100% Local · Zero Telemetry</],
    [{ ...STAMP, name: ' ', footerNote: 'Secret' }, /^[^S]*Generated with Tessarel<.*>100% Local/],
    [{ ...STAMP, footerNote: 'Secret' }, /Smith &amp; Sons · Secret<.*>Generated with Tessarel</],
    [{ ...STAMP, hideTessarelWatermark: true }, /Smith &amp; Sons<(?!.*Tessarel).*\d/],
  ])('is signed by %j', async (brandStamp, footer) => {
    expect((await pageOf({ dataUrl, brandStamp })).split('<footer>')[1]).toMatch(footer)
  })

  test('takes no markup from texts, spans, colours or addresses', async () => {
    // Would close an attribute and a style element, then open an element of its own, wherever it
    // was written unescaped.
    const bad = '6"></style><marquee>'
    const page = await pageOf({
      title: bad,
      subtitle: bad,
      themeColors: { background: bad, border: 'red; background: url(x)' },
      background: { dataUrl: dataUrl + bad },
      brandStamp: { ...STAMP, name: bad, footerNote: bad, logoDataUrl: svgLogo('onload="x()"') },
      dashboardTiles: [
        { title: bad, notes: [bad], colSpan: JSON.parse(JSON.stringify(bad)), dataUrl },
        {
          title: bad,
          notes: [],
          colSpan: 20,
          kpiCards: [{ ...CARD, value: bad, delta: bad, accentColor: bad }],
        },
        {
          title: bad,
          notes: [],
          colSpan: 2.5,
          summaryTable: { headers: [bad], rows: [[bad]], accentColor: bad },
        },
      ],
    })
    // Texts may appear escaped, but the unsafe colour, the logo with a handler and the damaged
    // background must be gone altogether.
    expect(page).not.toMatch(/<marquee|url\(x\)|image\/svg|"backdrop"/)
    // A text, 20 and 2.5 are no valid spans, and each becomes 6.
    expect(page.match(/"tile span-\d+"/g)).toEqual(Array(3).fill('"tile span-6"'))
  })

  // Of 55 rows, the 40th is the last one shown. The totals row still follows it.
  test('has the table after the picture only on request, with 40 rows and its totals', async () => {
    const request = { dataUrl, summaryTable: tableOf(55, 2) }
    expect(await pageOf(request)).not.toContain('r1c1')
    const page = await pageOf({ ...request, includeSummaryTablePage: true })
    expect(page).toMatch(/Insight Export — KPI Detail.*r40c2.*sumc2/s)
    expect(page).not.toContain('r41c1')
  })

  // Notes turn a bare picture into a page, even as a PNG. The table of tile B has 8 columns, but
  // the one counted in `ownColumns` is left out of the tally, hence "of 7".
  test('tells what a picture, a tile and a cut table leave out, and has every figure of a tile', async () => {
    const notes = ['Filtered: Region = <North>']
    expect(String(await bytesOf({ dataUrl, subtitle: 'Shop', notes }))).toContain(
      'Shop · Filtered: Region = &lt;North&gt;',
    )
    const cards = [CARD, { label: 'Cost', value: '7' }]
    const page = await pageOf({
      dashboardTiles: [
        { title: 'A', notes: ['First 5 rows'], colSpan: 6, kpiCards: cards },
        { title: 'B', notes: [], colSpan: 6, summaryTable: { ...tableOf(9, 8), ownColumns: 1 } },
      ],
    })
    expect(page).toMatch(/First 5 rows.*Sales<.*>12<.*Cost<.*>7<.*7 of 9 rows, 4 of 7 columns</s)
  })

  // Pictures are drawn at double size, and a pixel needs 0.6 points. By that rule the tree
  // (912×550 when halved) needs about 7.6×4.6 inches, and the scorecard (1080×716) 9×6.
  const TREE = [1824, 1100] as const
  const SCORECARD = [2160, 1432] as const
  const chart = { title: 'Trend', notes: [], colSpan: 12, dataUrl }
  const figure = { title: 'Sales', notes: [], colSpan: 12, kpiCards: [CARD] }

  // The same picture can pass on paper and fail in a PNG, or the reverse, because the room for a
  // tile depends on the format, its span and the tile after it.
  test.each([
    ['pdf', 'a wide tree', TREE, 12, chart, 'picture'],
    ['pdf', 'a tree of half the width', TREE, 6, figure, 'picture'],
    ['png', 'a tree of half the width', TREE, 6, chart, 'table'],
    ['pdf', 'a long scorecard', SCORECARD, 12, chart, 'table'],
    ['png', 'a long scorecard', SCORECARD, 12, figure, 'picture'],
  ] as const)('as %s shows %s so that it can be read', async (format, _, size, colSpan, next, shown) => {
    const picture = await drawnAt(size)
    const detailed = { title: 'Why', notes: [], colSpan, isDetailed: true, summaryTable: tableOf(20, 4) }
    const dashboardTiles = [{ ...detailed, dataUrl: picture }, next]
    const page = String(await bytesOf({ format, dashboardTiles }))
    // Exactly one of the two may be there. "r20c4" is the last cell, so the table must also be
    // complete.
    expect([page.includes(picture), page.includes('r20c4')]).toEqual([shown === 'picture', shown === 'table'])
  })

  test('keeps the order of the board: two rows share a sheet of paper, and a tree or a calendar has its own', async () => {
    // All tiles span the full width, so each is a row. Titles longer than one letter mark the
    // detailed tiles, and only the scorecard is a list too, which lets it share its sheet with D.
    const tiles = ['Tree', 'A', 'B', 'C', 'Calendar', 'Scorecard', 'D'].map((title) => ({
      ...chart,
      title,
      isDetailed: title.length > 1,
      isList: title === 'Scorecard',
    }))
    // The first piece is what stands before the first sheet.
    const sheets = (await pageOf({ dashboardTiles: tiles })).split('<section>').slice(1)
    const titles = sheets.map((sheet) => Array.from(sheet.matchAll(/<h2>(.*?)</g), ([, title]) => title))
    expect(titles).toEqual([['Tree'], ['A', 'B'], ['C'], ['Calendar'], ['Scorecard', 'D']])
  })

  test.each([
    ['a calendar', [1824, 700], 1],
    ['a high tree', TREE, 2],
  ] as const)('puts key figures and %s on one sheet if both can be read there', async (_, size, sheets) => {
    const detailed = {
      ...chart,
      dataUrl: await drawnAt(size),
      isDetailed: true,
      summaryTable: tableOf(20, 4),
    }
    const page = await pageOf({ dashboardTiles: [figure, detailed, chart] })
    // One piece before the first sheet, then the sheets for the figures and the detailed picture,
    // then one for the last chart: 3 pieces for the calendar, 4 for the tree.
    expect(page.split('<section>')).toHaveLength(1 + sheets + 1)
    expect(page).not.toContain('r20c4')
  })

  test('frames a picture that has a background or a stamp', async () => {
    expect(String(await bytesOf({ dataUrl, brandStamp: STAMP }))).toContain('class="brand"')
    // An opacity of 5 is raised to the least allowed, 10 per cent, hence 0.1. The veil takes the
    // page's colour, and the dark mode sets how strong veil and tint are.
    const background = { dataUrl, opacity: 5, isDark: true, tint: 'midnight' } as const
    const page = String(await bytesOf({ dataUrl, background, themeColors: { background: '#010203' } }))
    expect(page).toMatch(/opacity: 0\.1;.*rgba\(1, 2, 3, 0\.56\).*rgba\(30, 58, 95, 0\.24\)/s)
  })
})

describe('the deck', () => {
  const EMU_PER_INCH = 914_400

  // Asks for four slides. A number that the deck lacks reads as an empty text and is dropped, so
  // the count of slides can be tested up to four.
  const deckOf = async (request: Partial<InsightExportRequest>) => {
    const archive = await openZipArchive((await exportAs({ format: 'pptx', ...request })).filePath)
    const read = async (name: string) => {
      const parts: string[] = []
      await archive.readText(name, (text) => parts.push(text))
      return parts.join('')
    }
    const slides = await Promise.all([1, 2, 3, 4].map((number) => read(`ppt/slides/slide${number}.xml`)))
    return { read, slides: slides.filter(Boolean) }
  }
  const textsOf = (slide = '') => Array.from(slide.matchAll(/<a:t>(.*?)<\/a:t>/g), ([, text]) => text)
  // Takes the first size after the start of each picture and turns it into inches: 475,488 EMU are
  // "0.52".
  const pictureSizesOf = (slide = '') =>
    Array.from(slide.matchAll(/<p:pic>.*?<a:ext cx="(\d+)" cy="(\d+)"/gs), ([, ...sizes]) =>
      sizes.map((size) => (Number(size) / EMU_PER_INCH).toFixed(2)).join('×'),
    )

  test('follows a picture with the corner of its table', async () => {
    const { slides } = await deckOf({ dataUrl, subtitle: 'Shop', summaryTable: tableOf(20, 12) })
    const texts = textsOf(slides[1])
    expect(texts.slice(0, 2)).toEqual(['Tessarel Insight — Data Summary', 'Shop · Top 15 rows'])
    // The last ten texts are the totals, so the eleventh from the end is the last cell of the
    // body: row 15, column 10.
    expect(texts.slice(-11, -9)).toEqual(['r15c10', 'sumc1'])
    expect(texts.at(-1)).toBe('sumc10')
  })

  test('has two rows of tiles on a slide, and stretches no picture', async () => {
    // The rows are 6+6, 12, 4+4, 20 and 12. The invalid 20 counts as 6, which no longer fits
    // beside 4+4. Two rows to a slide make three slides, and the single row on the last one has
    // more height for its picture.
    const dashboardTiles = [6, 6, 12, 4, 4, 20, 12].map((colSpan) => ({
      title: 'Tile',
      notes: [],
      colSpan,
      dataUrl,
    }))
    const { slides } = await deckOf({ title: 'Board', dashboardTiles })
    expect(slides.map((slide) => [textsOf(slide)[0], ...pictureSizesOf(slide)])).toEqual([
      ['Board (1/3)', '2.12×2.12', '2.12×2.12', '2.12×2.12'],
      ['Board (2/3)', '2.12×2.12', '2.12×2.12', '2.12×2.12'],
      ['Board (3/3)', '5.02×5.02'],
    ])
  })

  test('tells all that a narrow tile leaves out', async () => {
    const notes = [
      'First 5,000 rows only: the figures may be incomplete',
      'Not filtered by Channel, Category',
    ]
    const tile = { title: 'Tile', notes, colSpan: 4, dataUrl }
    const { slides } = await deckOf({ dashboardTiles: [tile, tile, tile] })
    // Searches the texts of all slides, since notes too long for a narrow tile may stand elsewhere
    // in the deck.
    expect(slides.flatMap(textsOf).join(' ')).toContain(notes.join(' · '))
  })

  test('gives a scorecard a slide to itself, and its table where the picture would be too small to read', async () => {
    const tile = (colSpan: number, isDetailed = false) => ({ title: 'Tile', notes: [], colSpan, isDetailed })
    // The 3000-pixel picture counts as 1500 and would need 900 points, or 12.5 inches, each way,
    // so its table comes instead. The small one stays a picture, though it has a table as well.
    const { slides } = await deckOf({
      dashboardTiles: [
        { ...tile(6, true), dataUrl, summaryTable: tableOf(1, 2) },
        { ...tile(6, true), dataUrl: await drawnAt([3000, 3000]), summaryTable: tableOf(2, 2) },
        { ...tile(6), dataUrl },
      ],
    })
    expect(slides.map((slide) => [pictureSizesOf(slide).length, textsOf(slide).includes('r1c1')])).toEqual([
      [1, false],
      [0, true],
      [1, false],
    ])
  })

  test('aligns figures to the right, and texts to the left', async () => {
    const cells = ['Tea', '$1.2M', 'Jo Ann', '—', '(3.5%)', '12 days']
    const { slides } = await deckOf({ summaryTable: { headers: cells.map(() => 'Head'), rows: [cells] } })
    // The piece at index 1 is the first row below the headings. Index 6 of a match is the letter
    // after `algn="`.
    const aligned = slides[0]?.split('</a:tr>')[1]?.match(/algn="[lr]"/g)
    expect(aligned?.map((text) => text[6])).toEqual(['l', 'r', 'l', 'l', 'r', 'r'])
  })

  test('stays readable with an ampersand in the brand, control characters and a drawn logo', async () => {
    // Five cards go in and four fit. The control character between 1 and 2 has to vanish, as XML
    // 1.0 can't hold it.
    const { read, slides } = await deckOf({
      kpiCards: Array(5).fill({ ...CARD, value: '1\u00012' }),
      brandStamp: { ...STAMP, hideTessarelWatermark: true, logoDataUrl: svgLogo() },
    })
    expect(await read('docProps/app.xml')).toContain('<Company>Smith &amp; Sons</Company>')
    expect(textsOf(slides[0]).filter((text) => text === '12')).toHaveLength(4)
    expect(pictureSizesOf(slides[0])).toEqual(['0.52×0.26'])
    expect(await read('ppt/slides/_rels/slide1.xml.rels')).not.toContain('.svg')
  })

  // The declared size is far above sharp's default pixel limit, and "One =" resembles an event
  // attribute but is only quoted text. Neither may cost the logo.
  test.each([
    ['a huge size', 'width="200000" height="100000"'],
    ['a text like a handler', 'aria-label="One = All"'],
  ])('has a logo that declares %s', async (_, attribute) => {
    const brandStamp = { ...STAMP, logoDataUrl: svgLogo(attribute) }
    expect(pictureSizesOf((await deckOf({ kpiCards: [CARD], brandStamp })).slides[0])).toEqual(['0.52×0.26'])
  })

  test('veils a faded photo more thickly', async () => {
    const { slides } = await deckOf({ kpiCards: [CARD], background: { dataUrl, opacity: 50 } })
    // Alpha is given in thousandths of a per cent, so the veil covers 76%.
    expect(slides[0]).toContain('<a:alpha val="76000"/>')
  })
})
