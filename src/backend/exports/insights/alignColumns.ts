import type { ExportSummaryTable } from '@/shared/exports/insightExport'

/** "$1.2M", "(3.5%)", "1 200 kg" */
const NUMBER_RE = /^[(+\-−]*(?:\p{Lu}{3} |\p{Sc})?\s?[+\-−]?\d[\d.,'\s]*(?:%|\p{L}{1,5}|\p{Sc})?\)?$/u

const holdsNumbers = (rows: string[][], column: number): boolean => {
  const texts = rows.map((cells) => cells[column] ?? '').filter((text) => /[\p{L}\d]/u.test(text))
  return texts.length > 0 && texts.every((text) => NUMBER_RE.test(text))
}

/** How the columns of a table stand in every export: figures to the right, below their heading. */
export const alignColumns = ({ headers, rows }: ExportSummaryTable): ('left' | 'right')[] =>
  headers.map((_, at) => (at > 0 && holdsNumbers(rows, at) ? 'right' : 'left'))
