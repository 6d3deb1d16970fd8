import { escapeHtml } from '@/shared/escapeHtml'

/** What the chart tells of a mark under the pointer. */
export interface HoveredMark {
  seriesIndex?: number
  dataIndex: number
  /** Not always a plain colour. */
  color?: unknown
  /** Of a slice: its share of the whole. */
  percent?: number
}

/**
 * Tooltips are given as markup, in which the page refuses inline styles. Classes and SVG attributes still
 * work.
 */
const tooltipDot = (color: string): string =>
  `<svg class="size-2 flex-none" viewBox="0 0 8 8"><circle cx="4" cy="4" r="4" fill="${escapeHtml(color)}"/></svg>`

export const TOOLTIP_DIVIDER = '<hr class="my-1.5 border-line">'

export const tooltipHeader = (text: string, color?: string): string =>
  `<div class="mb-1 flex items-center gap-1.5 font-semibold text-strong">${
    color ? tooltipDot(color) : ''
  }<span class="max-w-80 truncate">${escapeHtml(text)}</span></div>`

interface TooltipRow {
  label: string
  value: string
  /** Shown in parentheses after the value. */
  share?: string
  color?: string
}

export const tooltipRow = ({ label, value, share, color }: TooltipRow): string =>
  `<div class="flex items-center justify-between gap-4"><span class="flex min-w-0 items-center gap-1.5 text-secondary">${
    color ? tooltipDot(color) : ''
  }<span class="max-w-60 truncate">${escapeHtml(label)}</span></span><span class="font-mono font-semibold text-strong">${escapeHtml(
    value,
  )}${share === undefined ? '' : ` <span class="font-medium text-muted">(${escapeHtml(share)})</span>`}</span></div>`

/** A quiet line, such as where a place lies or what a click does. */
export const tooltipNote = (text: string): string =>
  `<div class="text-muted text-xs">${escapeHtml(text)}</div>`

/** A further field, smaller than the rows above it. */
export const tooltipDetail = (label: string, value: string, color?: string): string =>
  `<div class="flex justify-between gap-4 text-xs"><span class="max-w-60 truncate text-muted">${escapeHtml(
    label,
  )}</span><span class="flex items-center gap-1.5">${color ? tooltipDot(color) : ''}<span class="max-w-80 truncate text-strong">${escapeHtml(value)}</span></span></div>`

const ROWS_IN_COLUMN = 12

/** More rows than fit below each other are put into columns. */
export const tooltipColumns = (rows: string[]): string =>
  rows.length <= ROWS_IN_COLUMN
    ? rows.join('')
    : `<div class="grid grid-flow-col grid-rows-[repeat(12,auto)] gap-x-6">${rows.join('')}</div>`
