/** A line between two batches. */
export const GO_LINE_RE = /^\s*GO(?:\s+(\d+))?\s*(?:--.*)?$/is
const MOST_REPEATS = 50

/** What a line leaves open for the next one. */
type OpenText = { kind: 'none' } | { kind: 'quoted'; end: string } | { kind: 'comment'; depth: number }

const CLOSED: OpenText = { kind: 'none' }
const CLOSING_QUOTES: Record<string, string> = { "'": "'", '"': '"', '[': ']' }

const scanLine = (line: string, before: OpenText): OpenText => {
  let open = before
  for (let at = 0; at < line.length; at += 1) {
    const character = line.charAt(at)
    const next = line.charAt(at + 1)
    if (open.kind === 'quoted') {
      if (character !== open.end) continue
      if (next === open.end) at += 1
      else open = CLOSED
    } else if (character === '/' && next === '*') {
      open = { kind: 'comment', depth: open.kind === 'comment' ? open.depth + 1 : 1 }
      at += 1
    } else if (open.kind === 'comment') {
      if (character !== '*' || next !== '/') continue
      open = open.depth > 1 ? { kind: 'comment', depth: open.depth - 1 } : CLOSED
      at += 1
    } else if (character === '-' && next === '-') {
      return open
    } else {
      const end = CLOSING_QUOTES[character]
      if (end) open = { kind: 'quoted', end }
    }
  }
  return open
}

export interface TsqlBatch {
  text: string
  /** Its place in the script, from 1. */
  firstLine: number
}

/** The texts between the GO lines, each as often as its GO line says. */
export const splitTsqlBatches = (sql: string): TsqlBatch[] => {
  const batches: TsqlBatch[] = []
  let lines: string[] = []
  let open: OpenText = CLOSED

  const endBatch = (repeats: number, endLine: number) => {
    const text = lines.join('\n').trim()
    const firstLine = endLine - lines.length + lines.findIndex((line) => line.trim())
    lines = []
    if (text) for (let run = 0; run < repeats; run += 1) batches.push({ text, firstLine })
  }

  const allLines = sql.split(/\r?\n/)
  for (const [index, line] of allLines.entries()) {
    const separator = open.kind === 'none' ? GO_LINE_RE.exec(line) : null
    if (separator) {
      endBatch(Math.min(Math.max(Number(separator[1] ?? 1), 1), MOST_REPEATS), index + 1)
    } else {
      lines.push(line)
      open = scanLine(line, open)
    }
  }
  endBatch(1, allLines.length + 1)
  return batches
}
