/*
 * Builds the style sheet that is embedded in the report's HTML. The theme's colours and the page
 * height become custom properties on the root element, then come the backdrop rules if there is a
 * photo, and last the fixed layout. The layout takes its colours from those properties, so a card
 * or table is recoloured by setting a new accent on it alone. Other properties, such as --columns,
 * --room and --length, are set in the markup. One set of rules serves both media, and the print
 * block at the end adapts it to paper.
 */
import { parseColorRgb, type Rgb } from '@/shared/appearance/color'
import { DASHBOARD_GRID_COLS } from '@/shared/insights/dashboard/tileSize'
import type { Report, ResolvedExportBackground } from './report'

/** A picture of the page is higher only where its content is. */
export const PAGE_SIZE = { width: 1280, height: 760 }
/**
 * Used twice: as the zoom of the printed page, and by the page builder to work out how large a
 * tile really is on paper. At 0.95 the printed page height of 754px takes 716.3px, which stays
 * just within the 718px of the paper. A larger zoom needs a smaller height, or a section would run
 * onto a second page.
 */
export const PAPER_ZOOM = 0.95

/**
 * One class for each span from 1 to the full grid. resolveTile keeps spans within the same range,
 * so a tile always finds its rule.
 */
const SPANS = Array.from({ length: DASHBOARD_GRID_COLS }, (_, index) => index + 1)

/**
 * The selector tr:nth-child(16) counts within one part of a table, so it takes 16 body rows. The
 * corner tables of small tiles stop at 7 and never match, while those cut to 40 rows can. The same
 * number decides whether a row or tile may break and whether a printed section becomes a table, so
 * both places must change together. Such a section loses its vertical padding: the header's margin
 * of 28px and the foot's line of 56px replace it, and they repeat on each page where padding would
 * not.
 */
const LAYOUT = `
* { box-sizing: border-box; margin: 0 }
html { background: var(--page); color: var(--text) }
body { position: relative; font: 12px/1.3 -apple-system, BlinkMacSystemFont, "Segoe UI", Inter, sans-serif }

section { display: flex; flex-direction: column; min-height: var(--page-height); padding: 28px 34px 56px;
  box-decoration-break: clone }
section + section { break-before: page }
header { display: flex; align-items: end; justify-content: space-between; gap: 24px; overflow-wrap: anywhere }
header div { flex: 1 }
h1 { font-size: 22px; letter-spacing: -0.01em }
.brand { display: flex; align-items: center; gap: 8px; margin-bottom: 6px; color: var(--accent); font-size: 11px;
  font-weight: 700; letter-spacing: 0.04em; text-transform: uppercase }
.brand img { max-width: 120px; max-height: 28px }
.subtitle { margin-top: 3px; color: var(--muted) }
.date { flex: none; color: var(--muted) }
hr { flex: none; height: 2.5px; margin: 12px 0 16px; border: 0; border-radius: 2px; background: var(--warm) }
footer { position: absolute; inset: auto 34px 20px; display: flex; justify-content: space-between; gap: 24px;
  padding-top: 8px; border-top: 1px solid var(--border); color: var(--muted); font-size: 10px }
.credit:last-child { flex: none }
/* The texts need a ground to be readable on any photo. It takes no room on the page. */
.on-photo header { position: relative }
.on-photo footer { padding: 0; border: 0 }
.on-photo :is(header, footer)::before { content: ""; position: absolute; inset: -8px; z-index: -1; border-radius: 10px;
  background: var(--card) }

.card, .tile, .on-photo :is(.picture, .frame) { border: 1px solid var(--border); background: var(--card) }
.card, .tile { position: relative; overflow: clip; container-type: inline-size; break-inside: avoid }
.striped::before { content: ""; position: absolute; inset: 0 0 auto; height: var(--stripe); background: var(--accent) }
/* A figure is never cut: in a narrow card it is set smaller. */
.value { color: var(--accent); font-size: min(var(--figure), 100cqw / var(--length) / 0.66); font-weight: 700;
  font-variant-numeric: tabular-nums; white-space: nowrap }
.delta { font-weight: 600 }
.note { color: var(--muted) }

.picture { position: relative; flex: 1; min-height: 240px; border-radius: 12px; --inset: 0px }
.on-photo .picture { --inset: 14px }
.picture img { position: absolute; inset: 0; margin: auto; border-radius: 8px;
  max-width: calc(100% - 2 * var(--inset)); max-height: calc(100% - 2 * var(--inset)) }

.cards { display: grid; grid-template-columns: repeat(auto-fit, minmax(220px, 1fr)); gap: 18px; margin: auto 0 }
.card { display: flex; flex-direction: column; align-items: start; gap: 10px; padding: 28px 24px 22px;
  border-radius: 14px; --stripe: 4px; --figure: 34px }
.card .label { color: var(--muted); font-weight: 600; letter-spacing: 0.04em; text-transform: uppercase }
.card .delta { padding: 3px 10px; border: 1px solid var(--border); border-radius: 99px; background: var(--page) }
.card .note { margin-top: auto; font-size: 11px }

table { width: 100%; border-collapse: collapse; font-size: 11.5px }
tr { break-inside: avoid }
th, td { padding: 6px 10px; text-align: left }
.breaks { overflow-wrap: anywhere }
.figures { text-align: right }
th { background: var(--accent); color: var(--on-accent); font-weight: 600 }
td { border-bottom: 1px solid var(--border); font-variant-numeric: tabular-nums }
/* As a footer it would stand under the rows of every page, as if it were their total. */
tfoot { display: table-row-group }
tfoot td { border-top: 2px solid var(--accent); background: var(--surface); font-weight: 700 }
.frame tbody tr:nth-child(even) { background: var(--surface) }
.on-photo .frame { flex: 1; padding: 12px; border-radius: 10px; box-decoration-break: clone }

.row { display: grid; grid-template-columns: repeat(var(--columns), minmax(0, 1fr)); gap: 12px; break-inside: avoid }
.row + .row { margin-top: 12px }
.full { display: flex; flex: 1; flex-direction: column }
.full .row:not(.figures-row) { flex: 1 }
/* If a long table couldn't break, it would move to the next page and leave this one empty. */
:is(.row, .tile):has(tr:nth-child(16)) { break-inside: auto }
${SPANS.map((span) => `.span-${span} { grid-column: span ${span} }`).join('\n')}
.tile { display: flex; flex-direction: column; gap: 8px; min-height: 150px; padding: 12px 14px; border-radius: 12px;
  --stripe: 3px; --figure: 30px }
h2 { flex: none; overflow: hidden; font-size: 12px; text-overflow: ellipsis; white-space: nowrap }
.tile-picture { display: flex; flex: 1; align-items: center; justify-content: center; min-height: 120px }
.tile-picture img { max-width: 100%; max-height: var(--room); border-radius: 6px }
.tile-figures { display: flex; gap: 14px; margin: auto 0 }
/* Figures side by side stand on one line, whatever else their tiles tell. */
.figures-row .tile-figures { margin-top: 12px }
.figures-row h2 + .note { order: 1 }
.tile-figure { display: grid; flex: 1; align-content: start; gap: 3px; container-type: inline-size }
.tile .label { color: var(--muted); font-size: 10px; font-weight: 600 }
.tile .delta { color: var(--warm); font-size: 11px }
.tile .note, .tile table { font-size: 10px }
.tile :is(th, td) { padding: 4px 6px }

@media print {
  /* Within its margins the paper is 1047 by 718 px. At this scale a head and two rows of pictures just fill it. */
  html { zoom: ${PAPER_ZOOM} }
  body { --page-height: 754px }
  /* What is fixed is printed on every page. */
  footer, .on-photo .backdrop { position: fixed }
  .backdrop { border-radius: 12px }
  /* With a long table, the page is a table itself: that repeats its head on each further page, and its foot, which
     here keeps the place of the footer free. */
  section:has(tr:nth-child(16)) { display: table; width: 100%; padding-block: 0;
    & .head { display: table-header-group; break-inside: avoid }
    & header { margin-top: 28px }
    & .head + * { display: table-row-group }
    &::after { content: "\\a"; display: table-footer-group; line-height: 56px; white-space: pre; break-inside: avoid }
  }
}`

/**
 * The opacity runs from 0 to 1. A colour that can't be parsed is replaced by the fallback, so the
 * rule stays valid: with [15, 23, 42] and 0.5 the result is rgba(15, 23, 42, 0.5).
 */
const translucent = (color: string, fallback: Rgb, opacity: number): string =>
  `rgba(${(parseColorRgb(color) ?? fallback).join(', ')}, ${opacity})`

/**
 * The new --card is set on body, which is nearer to the cards than the root element, so it wins
 * over the opaque one there. The photo's opacity is a percentage and is divided by 100, so 80
 * becomes 0.8, while those of the scrim and the tint are used as fractions.
 */
const describeBackdrop = (
  { theme }: Report,
  { isDark, blur, opacity, scrimOpacity, tint }: ResolvedExportBackground,
): string => {
  // The fallback follows the theme's brightness, so that text keeps a dark or a light ground to
  // match.
  const scrim = translucent(theme.background, isDark ? [15, 23, 42] : [255, 255, 255], scrimOpacity)
  // CSS allows a plain colour only in the last layer of a background. The tint therefore comes
  // last, and the scrim above it is written as a gradient between two equal colours. Without a
  // tint, "none" keeps the list valid.
  const hue = tint ? translucent(tint.color, [0, 0, 0], tint.opacity) : 'none'
  return `
body { --card: ${translucent(theme.surface, isDark ? [30, 41, 59] : [248, 250, 252], 0.9)} }
.backdrop { position: absolute; inset: 0; z-index: -1; overflow: clip }
.backdrop img { display: block; width: 100%; height: 100%; object-fit: cover; opacity: ${opacity / 100};
  ${blur ? 'scale: 1.04' : ''} }
.backdrop::after { content: ""; position: absolute; inset: 0; background: linear-gradient(${scrim}, ${scrim}), ${hue} }`
}

/**
 * The page is A4 landscape, 297 by 210 mm. Less 10mm on each side that leaves 277 by 190 mm, or
 * about 1047 by 718 px, the size that the print rules count on. A change of the margin therefore
 * also needs a new zoom or printed page height. The height set here is for the picture; on paper,
 * the print rules set another one on body.
 */
export const buildReportStyles = (report: Report): string => {
  const { theme, background } = report
  return `
@page { size: A4 landscape; margin: 10mm; background: ${theme.background} }
html { --page: ${theme.background}; --surface: ${theme.surface}; --card: ${theme.surface};
  --accent: ${theme.primaryAccent}; --on-accent: ${theme.primaryAccentFg}; --warm: ${theme.warmAccent};
  --text: ${theme.textPrimary}; --muted: ${theme.textSecondary}; --border: ${theme.border};
  --page-height: ${PAGE_SIZE.height}px }
${background ? describeBackdrop(report, background) : ''}
${LAYOUT}`
}
