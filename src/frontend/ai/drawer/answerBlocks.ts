/** A piece of an answer, as far as its Markdown is drawn. Whatever isn't recognised stays as it was written. */
export type AnswerBlock = { line: number } & (
  | { kind: 'paragraph' | 'heading' | 'code'; text: string }
  | { kind: 'list'; isOrdered: boolean; items: ListItem[] }
  | TableBlock
)

/**
 * The table without its line, which readBlocks adds when it pushes the block. It starts with no
 * rows and gains them line by line.
 */
interface TableBlock {
  kind: 'table'
  headers: string[]
  /** Of figures, which stand to the right. */
  isRight: boolean[]
  /**
   * A row may have more or fewer cells than there are headers. Nothing evens them out.
   */
  rows: { line: number; cells: string[] }[]
}

interface ListItem {
  line: number
  /** "1." or a bullet. */
  marker: string
  /**
   * From 0 to 3, one step for every two characters of indent.
   */
  depth: number
  text: string
}

export interface Span {
  /**
   * Offset in the source text, markers included. No two spans that readSpans returns share it.
   */
  at: number
  kind: 'text' | 'bold' | 'italic' | 'code'
  text: string
}

/**
 * Captures the whole run of signs, since the closing fence is measured against it.
 */
const FENCE = /^\s*(```+|~~~+)/
const HEADING = /^#{1,6}\s+(.+?)\s*#*$/
/**
 * A number may have three digits at most, so a line that starts with a year, like "2024. ", stays
 * text. The space after the marker keeps "**Done**" from being read as an item.
 */
const ITEM = /^(\s*)([-*+•]|\d{1,3}[.)])\s+(.+)$/

/** The line below the headings of a table. */
const RULE = /^\s*\|?(\s*:?-+:?\s*\|)+(\s*:?-+:?)?\s*$/

/**
 * Drops the outer pipes first, or they would yield empty cells at both ends. An escaped pipe
 * doesn't split: "| a\|b |" gives the single cell "a|b".
 */
const readCells = (source: string): string[] =>
  source
    .trim()
    .replace(/^\||(?<!\\)\|$/g, '')
    .split(/(?<!\\)\|/)
    .map((cell) => cell.trim().replaceAll('\\|', '|'))

/** The table that begins with the last line of a paragraph, if that has as many columns as the rule below it. */
const readTable = (above: string, rule: string): TableBlock | undefined => {
  const headers = readCells(above.slice(above.lastIndexOf('\n') + 1))
  const marks = readCells(rule)
  // Differing counts mean the line above is no heading, and the rule then stays part of the
  // paragraph.
  if (headers.length !== marks.length) return undefined
  return { kind: 'table', headers, isRight: marks.map((mark) => /^-+:$/.test(mark)), rows: [] }
}

const readItem = (source: string, line: number): ListItem | undefined => {
  const [, indent = '', marker = '', text = ''] = ITEM.exec(source) ?? []
  if (!text) return undefined
  // An indent of 5 gives 2, and one of 8 or more stops at 3.
  const depth = Math.min(Math.floor(indent.length / 2), 3)
  return { line, marker: /\d/.test(marker) ? marker : '•', depth, text }
}

/**
 * Goes through the lines once and either extends the last block or pushes a new one. The order of
 * the checks matters: an open fence comes first, so code is never read as markup, and tables come
 * before items and paragraphs, which would otherwise take their lines.
 */
export const readBlocks = (answer: string): AnswerBlock[] => {
  const blocks: AnswerBlock[] = []
  // The signs that opened the current code block, or undefined outside of code.
  let fence: string | undefined
  // True at the start and after a blank line, when a line may not continue the text above it.
  let isBehindGap = true
  for (const [line, source] of answer.trim().split('\n').entries()) {
    const last = blocks.at(-1)
    const mark = FENCE.exec(source)?.[1]
    if (fence !== undefined && last?.kind === 'code') {
      // The closing fence must be at least as long as the opening one, so three backticks inside a
      // block opened with four are code. If none follows, the code runs to the end of the answer.
      if (mark?.startsWith(fence)) fence = undefined
      else last.text += last.text ? `\n${source}` : source
      continue
    }
    const isJoined = !isBehindGap && source.trim() !== ''
    const table =
      isJoined && last?.kind === 'paragraph' && RULE.test(source) ? readTable(last.text, source) : undefined
    if (table && last?.kind === 'paragraph') {
      // Takes the heading line back out of the paragraph: "By region:" stays, while a paragraph
      // that was only the heading becomes empty and is filtered out at the end.
      last.text = last.text.slice(0, Math.max(0, last.text.lastIndexOf('\n')))
      blocks.push({ line, ...table })
      continue
    }
    if (isJoined && last?.kind === 'table' && source.includes('|')) {
      last.rows.push({ line, cells: readCells(source) })
      continue
    }
    const heading = HEADING.exec(source)?.[1]
    const item = readItem(source, line)
    if (mark) {
      fence = mark
      blocks.push({ line, kind: 'code', text: '' })
    } else if (heading) blocks.push({ line, kind: 'heading', text: heading })
    else if (item) {
      const isOrdered = item.marker !== '•'
      // Blank lines between items don't split a list. A nested item joins whatever list is open,
      // but at depth 0 a change between bullets and numbers begins a new one.
      const goesOn = last?.kind === 'list' && (item.depth > 0 || last.isOrdered === isOrdered)
      if (goesOn) last.items.push(item)
      else blocks.push({ line, kind: 'list', isOrdered, items: [item] })
    } else if (source.trim()) {
      // A line without a marker right below an item belongs to that item. After a blank line it
      // begins a paragraph.
      const lastItem = last?.kind === 'list' && !isBehindGap ? last.items.at(-1) : undefined
      if (lastItem) lastItem.text += `\n${source.trim()}`
      else if (last?.kind === 'paragraph' && !isBehindGap) last.text += `\n${source}`
      else blocks.push({ line, kind: 'paragraph', text: source })
    }
    isBehindGap = !source.trim()
  }
  // Drops paragraphs emptied by a table and code blocks with nothing in them. Lists and tables
  // have no text field and pass.
  return blocks.filter((block) => !('text' in block) || block.text.trim())
}

/** Stars in SQL, as in `COUNT(*)` or `a * b`, mark nothing, and neither do the lines in `order_date`. */
const MARKED =
  /`([^`\n]+)`|\*\*(?=\S)(.+?)(?<=\S)\*\*|(?<![\p{L}\p{N}_*])([*_])(?=[\p{L}\p{N}"'„“(`])([^*_\n]+?)(?<=[^\s*_])\3(?![\p{L}\p{N}_*])/gu

/**
 * Marks are not read inside other marks: "**`y`**" gives one bold span that still has its
 * backticks.
 */
export const readSpans = (text: string): Span[] => {
  const spans: Span[] = []
  let end = 0
  // Group 3 is skipped, as it only holds the sign that must also close the italics.
  for (const { index: at, 0: source, 1: code, 2: bold, 4: italic = '' } of text.matchAll(MARKED)) {
    spans.push({ at: end, kind: 'text', text: text.slice(end, at) })
    if (code !== undefined) spans.push({ at, kind: 'code', text: code })
    else
      spans.push(bold === undefined ? { at, kind: 'italic', text: italic } : { at, kind: 'bold', text: bold })
    end = at + source.length
  }
  // The text behind the last mark, or the whole text if there was none. Marks that touch each
  // other or the ends leave empty spans, which the filter removes.
  spans.push({ at: end, kind: 'text', text: text.slice(end) })
  return spans.filter((span) => span.text)
}
