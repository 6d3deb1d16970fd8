import { splitSql } from './tokenizer/sqlPieces'

/** A line between two batches. */
export const GO_LINE_RE = /^\s*GO(?:\s+(\d+))?\s*(?:--.*)?$/is
const MOST_REPEATS = 50

export interface TsqlBatch {
  text: string
  /** Its place in the script, from 1. */
  firstLine: number
}

/** The lines of a script. One that begins within a text, a quoted name or a comment is marked, and so is no GO line. */
const markInnerLines = (sql: string): string[] =>
  splitSql(sql, 'tsql')
    .map(({ kind, source }) => (kind === 'code' ? source : source.replaceAll('\n', '\n|')))
    .join('')
    .split(/\r?\n/)

/** The texts between the GO lines, each as often as its GO line says. */
export const splitTsqlBatches = (sql: string): TsqlBatch[] => {
  const batches: TsqlBatch[] = []
  let lines: string[] = []

  const endBatch = (repeats: number, endLine: number) => {
    const text = lines.join('\n').trim()
    const firstLine = endLine - lines.length + lines.findIndex((line) => line.trim())
    lines = []
    if (text) for (let run = 0; run < repeats; run += 1) batches.push({ text, firstLine })
  }

  const allLines = sql.split(/\r?\n/)
  for (const [index, marked] of markInnerLines(sql).entries()) {
    const separator = GO_LINE_RE.exec(marked)
    if (separator) endBatch(Math.min(Math.max(Number(separator[1] ?? 1), 1), MOST_REPEATS), index + 1)
    else lines.push(allLines[index] ?? '')
  }
  endBatch(1, allLines.length + 1)
  return batches
}
