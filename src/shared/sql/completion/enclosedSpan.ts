import type { SqlDialect } from '@/shared/data/sqlDialect'
import { blockCommentEnd, lineCommentEnd, quotedEnd, textEnd } from '@/shared/sql/tokenizer/spans'

/** A comment, a text literal or a quoted name: nothing inside it is a separator or a token. */
interface EnclosedSpan {
  kind: 'comment' | 'string' | 'ident'
  start: number
  end: number
  isClosed: boolean
}

const spanOf = (kind: EnclosedSpan['kind'], text: string, start: number, end?: number): EnclosedSpan => ({
  kind,
  start,
  end: end ?? text.length,
  isClosed: end !== undefined,
})

/** A name that is still being typed has no closing quote yet, and must not swallow the next lines. */
const quotedNameSpan = (text: string, start: number, closer?: string): EnclosedSpan => {
  const line = text.slice(0, lineCommentEnd(text, start))
  return spanOf('ident', line, start, quotedEnd(line, start, { closer }))
}

/** The span that opens exactly at `start`, if one does. */
export const enclosedSpanAt = (
  text: string,
  start: number,
  dialect?: SqlDialect,
): EnclosedSpan | undefined => {
  const char = text.charAt(start)
  const isMySql = dialect === 'mysql'
  switch (char) {
    case '#':
    case '-':
      if (char === '#' ? !isMySql : !text.startsWith('--', start)) return undefined
      return { kind: 'comment', start, end: lineCommentEnd(text, start), isClosed: false }
    case '/':
      if (!text.startsWith('/*', start)) return undefined
      return spanOf('comment', text, start, blockCommentEnd(text, start))
    case "'":
      return spanOf('string', text, start, textEnd(text, start, dialect))
    case '"':
    case '`':
      return quotedNameSpan(text, start)
    case '[':
      return quotedNameSpan(text, start, ']')
  }
  return undefined
}

/** Whether a text typed at the cursor would belong to the span. */
export const isInsideSpan = (cursor: number, { start, end, isClosed }: EnclosedSpan): boolean =>
  start < cursor && (cursor < end || (cursor === end && !isClosed))
