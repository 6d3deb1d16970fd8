/*
 * Builds a PowerPoint file from a report and returns its bytes. The report is first copied with
 * colours and pictures in the forms that slides take, and all drawing works from that copy. Each
 * slide gets its ground, heading and footer before its content, since later shapes cover earlier
 * ones. Tiles may fill several slides, any other visual takes one, and a picture that brings table
 * rows gets a second slide for them.
 */
import { APP_BRANDING } from '@/shared/app/branding'
import { escapeHtml } from '@/shared/escapeHtml'
import { packSlides } from '@/shared/exports/tileLayout'
import { toPptxSafeLogoDataUrl, toSlidePhotoDataUrl } from './pictures'
import { DEFAULT_EXPORT_THEME, mapTheme, type Report, safeCssHex } from './report'
import { createSlideCanvas, type SlideCanvas, toXmlText } from './slideCanvas'
import { addTableToSlide, addTiles, addVisual, COLUMN, SLIDE_TABLE_ROWS, type Slide } from './slideContent'

const { productName, publisher } = APP_BRANDING
/**
 * In inches, matching the wide layout that createDeck sets. The foot ends at the slide's edge:
 * 7.04 and 0.46 make 7.5.
 */
const WHOLE_SLIDE = { x: 0, y: 0, w: 13.333, h: 7.5 }
const HEAD = { ...WHOLE_SLIDE, h: 1.14 }
const FOOT = { ...WHOLE_SLIDE, y: 7.04, h: 0.46 }

/** A slide can't fade its photo, so a thicker veil hides as much of it. */
const computePptxEffectiveScrim = (scrimOpacity: number, photoPercent: number): number =>
  1 - (1 - scrimOpacity) * (photoPercent / 100)

/** The report with its colours and pictures in the forms that slides take. */
const prepareForSlides = async (report: Report): Promise<Report> => {
  const { title, theme, background, stamp } = report
  return {
    ...report,
    title: title || `${productName} Insight`,
    theme: mapTheme((role) => safeCssHex(theme[role]) ?? DEFAULT_EXPORT_THEME[role]),
    background: background && { ...background, dataUrl: await toSlidePhotoDataUrl(background.dataUrl) },
    stamp: stamp && {
      ...stamp,
      logoDataUrl: stamp.logoDataUrl && (await toPptxSafeLogoDataUrl(stamp.logoDataUrl)),
    },
  }
}

/**
 * Missing and empty facts drop out before the joining, so no separator is left over.
 */
const joinFacts = (...facts: (string | undefined)[]): string => facts.filter(Boolean).join(' · ')

/**
 * With the watermark hidden, an empty footer note stays empty: only a missing one gives way to the
 * name.
 */
const describeFooter = ({ stamp }: Report): string =>
  stamp?.hideTessarelWatermark
    ? (stamp.footerNote ?? stamp.name)
    : joinFacts(stamp?.name, stamp?.footerNote, `Generated with ${productName}`)

const addBackground = (canvas: SlideCanvas, { theme, background }: Report): void => {
  canvas.ground(theme.background)
  if (!background) return
  const { dataUrl, tint, scrimOpacity, opacity } = background
  canvas.photo(dataUrl)
  if (tint) canvas.rectangle(WHOLE_SLIDE, tint)
  // With a scrim of 0.4 and a photo at 50 percent, the veil is 1 - 0.6 * 0.5 = 0.7, which lets 0.3
  // of the photo through.
  canvas.rectangle(WHOLE_SLIDE, {
    color: theme.background,
    opacity: computePptxEffectiveScrim(scrimOpacity, opacity),
  })
  // The texts in these bands need a ground to be readable on any photo.
  for (const band of [HEAD, FOOT]) canvas.rectangle(band, { color: theme.surface, opacity: 0.9 })
}

const addSlideChrome = async (canvas: SlideCanvas, report: Report): Promise<void> => {
  const { title, subtitle, date, theme, stamp } = report
  const color = theme.textSecondary
  // Beside a logo the heading runs from 1.18 to 11.13, just short of the date at 11.2.
  const heading = stamp?.logoDataUrl ? { x: 1.18, w: 9.95 } : { x: COLUMN.x, w: 10.6 }
  addBackground(canvas, report)
  if (stamp?.logoDataUrl) {
    await canvas.picture(stamp.logoDataUrl, { x: COLUMN.x, y: 0.28, w: 0.52, h: 0.52 }, stamp.name)
  }
  canvas.line(
    title,
    { ...heading, y: 0.32, h: 0.48 },
    { size: 22, leastSize: 16, bold: true, color: theme.textPrimary },
  )
  canvas.line(
    joinFacts(stamp?.name, subtitle),
    { ...heading, y: 0.78, h: 0.3 },
    { size: 11, leastSize: 7, color },
  )
  canvas.line(date, { x: 11.2, y: 0.38, w: 1.58, h: 0.32 }, { size: 10, color, align: 'right' })
  canvas.rectangle({ ...COLUMN, y: HEAD.h, h: 0.04 }, { color: theme.warmAccent })
  canvas.line(describeFooter(report), { ...COLUMN, y: 7.06, h: 0.28 }, { size: 9, color })
}

const createDeck = async ({ title, stamp }: Report) => {
  const { default: Deck } = await import('pptxgenjs')
  const deck = new Deck()
  // A stamp that hides the watermark also puts its name in place of the product and the publisher
  // in the file's properties.
  const owner = stamp?.hideTessarelWatermark ? toXmlText(stamp.name) : undefined
  deck.layout = 'LAYOUT_WIDE'
  deck.title = toXmlText(title)
  // Otherwise pptxgenjs writes a default subject of its own.
  deck.subject = ''
  deck.author = owner ?? productName
  // The one property that the writer doesn't escape.
  deck.company = escapeHtml(owner ?? publisher.companyName)
  return deck
}

export const buildInsightPptxBuffer = async (given: Report): Promise<Uint8Array> => {
  const { content } = given
  if (!content) throw new Error('PowerPoint export requires a chart image, KPI cards, or summary table.')
  const report = await prepareForSlides(given)
  const deck = await createDeck(report)
  const addSlide = async (title: string, subtitle = report.subtitle): Promise<Slide> => {
    const canvas = createSlideCanvas(deck.addSlide())
    await addSlideChrome(canvas, { ...report, title, subtitle })
    return { ...report, canvas }
  }

  if (content.kind === 'tiles') {
    const slides = packSlides(content.tiles)
    for (const [index, rows] of slides.entries()) {
      // Three slides are marked (1/3) to (3/3), while a single one keeps the plain title.
      const place = slides.length > 1 ? ` (${index + 1}/${slides.length})` : ''
      await addTiles(await addSlide(report.title + place), rows)
    }
  } else {
    await addVisual(await addSlide(report.title), content, report.title)
  }
  if (content.kind === 'picture' && content.table?.rows.length) {
    const { title, rows } = content.table
    // The count is of the rows shown: 40 rows give "Top 15 rows", and 6 give "Top 6 rows".
    const subtitle = report.subtitle
      ? `${report.subtitle} · Top ${Math.min(rows.length, SLIDE_TABLE_ROWS)} rows`
      : 'Aggregated data summary'
    addTableToSlide(await addSlide(title || `${report.title} — Data Summary`, subtitle), content.table)
  }

  const bytes = await deck.write({ outputType: 'nodebuffer' })
  // The declared result covers other output types too. A Node buffer is a Uint8Array, so this
  // check also settles the type.
  if (!(bytes instanceof Uint8Array)) throw new Error('The slides could not be written.')
  return bytes
}
