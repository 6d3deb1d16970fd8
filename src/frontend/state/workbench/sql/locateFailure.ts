import type { QueryResult } from '@/shared/data/queryResult'
import { lineAt } from '@/shared/sql/editorText/lineAt'

/** The lines that the back end names, in a code's brackets and where a script stopped. */
const LINES = /(^\[[^\]\n]*\bLine |^Stopped at statement \d+, line )(\d+)/gm

interface Failure {
  error: string | null
  /** The place in the editor's text. */
  failedAt?: number
}

/**
 * The error of a run with the lines of the editor, where the text that ran may begin anywhere. A text that isn't there,
 * or is there twice, keeps its own lines.
 */
export const locateFailure = (
  editorText: string,
  sentSql: string,
  { error, stoppedAt }: Pick<QueryResult, 'error' | 'stoppedAt'>,
): Failure => {
  if (error === undefined) return { error: null }
  const start = editorText.indexOf(sentSql)
  if (start < 0 || editorText.includes(sentSql, start + 1)) return { error }
  const linesAbove = lineAt(editorText, start) - 1
  return {
    error: error.replace(LINES, (_, before: string, line: string) => before + (Number(line) + linesAbove)),
    failedAt: stoppedAt === undefined ? undefined : start + stoppedAt,
  }
}
