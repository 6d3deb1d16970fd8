/** A piece of an answer, as far as its Markdown is drawn. Whatever isn't recognised stays as it was written. */
export type AnswerBlock = { line: number } & (
  | { kind: 'paragraph' | 'heading' | 'code'; text: string }
  | { kind: 'list'; isOrdered: boolean; items: ListItem[] }
)

interface ListItem {
  line: number
  /** "1." or a bullet. */
  marker: string
  depth: number
  text: string
}

export interface Span {
  at: number
  kind: 'text' | 'bold' | 'code'
  text: string
}

const FENCE = /^\s*(```+|~~~+)/
const HEADING = /^#{1,6}\s+(.+?)\s*#*$/
const ITEM = /^(\s*)([-*+•]|\d{1,3}[.)])\s+(.+)$/

const readItem = (source: string, line: number): ListItem | undefined => {
  const [, indent = '', marker = '', text = ''] = ITEM.exec(source) ?? []
  if (!text) return undefined
  const depth = Math.min(Math.floor(indent.length / 2), 3)
  return { line, marker: /\d/.test(marker) ? marker : '•', depth, text }
}

export const readBlocks = (answer: string): AnswerBlock[] => {
  const blocks: AnswerBlock[] = []
  let fence: string | undefined
  let isBehindGap = true
  for (const [line, source] of answer.trim().split('\n').entries()) {
    const last = blocks.at(-1)
    const mark = FENCE.exec(source)?.[1]
    if (fence !== undefined && last?.kind === 'code') {
      if (mark?.startsWith(fence)) fence = undefined
      else last.text += last.text ? `\n${source}` : source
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
      const goesOn = last?.kind === 'list' && (item.depth > 0 || last.isOrdered === isOrdered)
      if (goesOn) last.items.push(item)
      else blocks.push({ line, kind: 'list', isOrdered, items: [item] })
    } else if (source.trim()) {
      const lastItem = last?.kind === 'list' && !isBehindGap ? last.items.at(-1) : undefined
      if (lastItem) lastItem.text += `\n${source.trim()}`
      else if (last?.kind === 'paragraph' && !isBehindGap) last.text += `\n${source}`
      else blocks.push({ line, kind: 'paragraph', text: source })
    }
    isBehindGap = !source.trim()
  }
  return blocks.filter((block) => block.kind !== 'code' || block.text.trim())
}

/** Stars in SQL, as in `COUNT(*)`, mark nothing. */
const MARKED = /`([^`\n]+)`|\*\*(?=\S)(.+?)(?<=\S)\*\*/g

export const readSpans = (text: string): Span[] => {
  const spans: Span[] = []
  let end = 0
  for (const { index: at, 0: source, 1: code, 2: bold = '' } of text.matchAll(MARKED)) {
    spans.push({ at: end, kind: 'text', text: text.slice(end, at) })
    spans.push(code === undefined ? { at, kind: 'bold', text: bold } : { at, kind: 'code', text: code })
    end = at + source.length
  }
  spans.push({ at: end, kind: 'text', text: text.slice(end) })
  return spans.filter((span) => span.text)
}
