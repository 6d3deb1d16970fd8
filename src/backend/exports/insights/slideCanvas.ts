import type PptxGenJS from 'pptxgenjs'
import { clamp } from '@/shared/clamp'
import type { Box } from '@/shared/exports/tileLayout'
import { truncateText } from '@/shared/truncateText'
import { measurePicture } from './pictures'

/** Colours are "#RRGGBB", sizes points. */
interface TextLook {
  size: number
  /** A line that doesn't fit at this size is cut. */
  leastSize?: number
  color: string
  bold?: boolean
  align?: 'left' | 'right'
}

export interface SlideCell extends TextLook {
  text: string
  fill: string
}

interface Paint {
  color: string
  /** From 0 to 1. */
  opacity?: number
}

interface TableLook {
  border: string
  /** Above and below, and left and right, in inches. */
  margins: [vertical: number, horizontal: number]
}

const FONT = 'Calibri'
const POINTS_PER_INCH = 72
/** The width of an average character, and a little more. */
const CHARACTER_WIDTH_EM = 0.52
const LINE_HEIGHT_EM = 1.2
/** The width of a character in the largest text of a table. */
const CELL_CHARACTER_INCHES = (10.5 * 0.6) / POINTS_PER_INCH
const LEAST_FONT_SIZE = 8.5
const LEAST_TABLE_SCALE = 0.6

/** The writer keeps characters that XML can't hold. A single one makes all text on its slide disappear. */
export const toXmlText = (text: string): string =>
  text.replace(/[\t\r\n]+/g, ' ').replace(/[\p{Cc}\p{Cs}\uFFFE\uFFFF]/gu, '')

const hex6 = (color: string): string => color.slice(1)

const toFill = ({ color, opacity = 1 }: Paint) => ({
  color: hex6(color),
  transparency: clamp(Math.round((1 - opacity) * 100), 0, 100),
})

const toTextOptions = ({ size, color, bold, align }: TextLook) => ({
  fontFace: FONT,
  fontSize: size,
  color: hex6(color),
  bold,
  align,
  valign: 'middle' as const,
})

/** How many characters of one point a line has room for. */
const measureLine = (width: number): number => (width * POINTS_PER_INCH) / CHARACTER_WIDTH_EM

/** The lines that a text takes at this size, broken between its words. What is too much is left to the last. */
export const breakLines = (text: string, width: number, size: number, most: number): string[] => {
  const longest = measureLine(width) / size
  const lines: string[] = []
  for (const word of text.split(' ')) {
    const longer = `${lines.at(-1)} ${word}`
    if (lines.length > 0 && (longer.length <= longest || lines.length === most)) lines.splice(-1, 1, longer)
    else lines.push(word)
  }
  return lines
}

/** A text box doesn't clip, so a line that is too long gets a smaller font, and is cut if it must be. */
const fitLine = (text: string, width: number, { size: wanted, leastSize = LEAST_FONT_SIZE }: TextLook) => {
  const room = measureLine(width)
  const size = clamp(Math.floor((room / text.length) * 2) / 2, leastSize, wanted)
  return { size, text: truncateText(text, Math.floor(room / size)) }
}

/** Longer words, such as addresses, are broken. */
const LONGEST_WORD = 18

const longestWord = (text: string): number =>
  Math.min(LONGEST_WORD, Math.max(...text.split(/\s+/).map(({ length }) => length)))

const sumOf = (numbers: number[]): number => numbers.reduce((sum, number) => sum + number, 0)

/** Each column gets room for its longest word. The rest goes to columns with long texts. */
const shareWidth = (rows: SlideCell[][], width: number): number[] => {
  const columns = (rows[0] ?? []).map((_, column) => rows.map((cells) => cells[column]?.text ?? ''))
  const needs = columns.map((texts) => Math.max(...texts.map(longestWord)) + 3)
  const wants = columns.map((texts, column) =>
    clamp(Math.max(...texts.map(({ length }) => length)) + 3 - (needs[column] ?? 0), 1, 48),
  )
  const perCharacter = Math.min(width / sumOf(needs), CELL_CHARACTER_INCHES)
  const left = width - perCharacter * sumOf(needs)
  return needs.map((need, column) => need * perCharacter + (left * (wants[column] ?? 0)) / sumOf(wants))
}

/** A table grows with its texts, even beyond its slide. Returns the scale at which it fits. */
const fitTable = (
  rows: SlideCell[][],
  widths: number[],
  room: number,
  [vertical, horizontal]: TableLook['margins'],
) => {
  const measure = (scale: number) => {
    const heights = rows.map((cells) =>
      cells.map(({ text, size }, column) => {
        const em = (size * scale) / POINTS_PER_INCH
        const width = (widths[column] ?? 0) - 2 * horizontal * scale
        const lines = Math.max(1, Math.ceil((text.length * em * CHARACTER_WIDTH_EM) / width))
        return lines * em * LINE_HEIGHT_EM + 2 * vertical * scale
      }),
    )
    return sumOf(heights.map((cells) => Math.max(...cells)))
  }
  const keepsWords = (scale: number) =>
    rows.every((cells) =>
      cells.every(({ text, size }, column) => {
        const word = (longestWord(text) * size * scale * CHARACTER_WIDTH_EM) / POINTS_PER_INCH
        return word <= (widths[column] ?? 0) - 2 * horizontal * scale
      }),
    )
  return [1, 0.9, 0.8, 0.7].find((scale) => keepsWords(scale) && measure(scale) <= room) ?? LEAST_TABLE_SCALE
}

/** Draws on a slide, and hides the quirks of the library that writes it. */
export const createSlideCanvas = (slide: PptxGenJS.Slide) => ({
  ground(color: string): void {
    slide.background = { color: hex6(color) }
  },

  photo(jpegDataUrl: string): void {
    // The path only gives the file in the deck its extension.
    slide.background = { data: jpegDataUrl, path: 'photo.jpeg' }
  },

  rectangle(box: Box, paint: Paint): void {
    slide.addShape('rect', { ...box, fill: toFill(paint) })
  },

  card(box: Box, paint: Paint, radius: number, outline: { color: string; width: number }): void {
    const line = { color: hex6(outline.color), width: outline.width }
    slide.addShape('roundRect', { ...box, rectRadius: radius, fill: toFill(paint), line })
  },

  /** Nothing for a text that is missing or empty. */
  line(given: string | undefined, box: Box, look: TextLook): void {
    if (!given) return
    const { text, size } = fitLine(toXmlText(given), box.w, look)
    slide.addText(text, { ...box, ...toTextOptions({ ...look, size }), margin: 0 })
  },

  /** In the middle of the box and with its own proportions, which the writer doesn't keep. */
  async picture(dataUrl: string, box: Box, name: string): Promise<void> {
    const { width, height } = await measurePicture(dataUrl)
    const w = Math.min(box.w, (box.h * width) / height)
    const h = (w * height) / width
    const [x, y] = [box.x + (box.w - w) / 2, box.y + (box.h - h) / 2]
    slide.addImage({ data: dataUrl, x, y, w, h, altText: toXmlText(name) })
  },

  table(rows: SlideCell[][], { x, y, w, h }: Box, { border, margins }: TableLook): void {
    const colW = shareWidth(rows, w)
    const scale = fitTable(rows, colW, h, margins)
    const [vertical, horizontal] = [margins[0] * scale, margins[1] * scale]
    const cells = rows.map((row) =>
      row.map((cell) => ({
        text: toXmlText(cell.text),
        options: { ...toTextOptions({ ...cell, size: cell.size * scale }), fill: { color: hex6(cell.fill) } },
      })),
    )
    slide.addTable(cells, {
      x,
      y,
      w,
      colW,
      border: { type: 'solid', pt: 0.5, color: hex6(border) },
      margin: [vertical, horizontal, vertical, horizontal],
      autoPage: false,
    })
  },
})

export type SlideCanvas = ReturnType<typeof createSlideCanvas>
