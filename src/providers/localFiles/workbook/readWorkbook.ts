import { createRowReader } from '@/providers/common/cellValues'
import { nameDuckDbColumns } from '@/providers/duckdb/loadRowsIntoDuckDbTable'
import { LongReadError, type SourceTable } from '@/providers/duckdb/sourceTable'
import type { RowValues } from '@/shared/data/cellValue'
import { readDateStyles } from './dateStyles'
import { type CellContext, readSheetRows, type SheetValue } from './readSheetRows'
import { readSharedStrings } from './sharedStrings'
import { explainWorkbookError, requireWorkbookFormat } from './workbookErrors'
import { findWorkbookParts, type SheetPart } from './workbookParts'
import { openZipArchive, type ZipArchive } from './zipArchive'

const readLabel = (value: SheetValue | undefined): string => {
  const text = typeof value === 'object' && value !== null ? value.error : String(value ?? '')
  return text.trim()
}

const readCell = (value: SheetValue | undefined) =>
  value === undefined || typeof value === 'object' ? null : value

const readSheet = async (
  archive: ZipArchive,
  { name, path }: SheetPart,
  context: CellContext,
  mostCharacters: number,
): Promise<SourceTable> => {
  let columnNames: string[] = []
  let readRow: ((values: readonly unknown[]) => RowValues) | undefined
  const rows: RowValues[] = []
  let characters = 0
  await readSheetRows(archive, path, context, (rowNumber, values) => {
    if (rowNumber === 1) {
      columnNames = nameDuckDbColumns(Array.from(values, readLabel))
      readRow = createRowReader(columnNames)
    } else if (readRow) {
      const cells = Array.from(columnNames, (_name, index) => readCell(values[index]))
      for (const cell of cells) characters += typeof cell === 'string' ? cell.length : 1
      if (characters > mostCharacters) throw new LongReadError()
      if (cells.some((cell) => cell !== null && cell !== '')) rows.push(readRow(cells))
    }
  })
  return { name, columnNames, rows }
}

/** The sheets of a workbook that hold data. The first row names the columns. */
export async function* readWorkbook(
  path: string,
  mostCharacters = Number.POSITIVE_INFINITY,
): AsyncGenerator<SourceTable> {
  try {
    await requireWorkbookFormat(path)
    const archive = await openZipArchive(path)
    const parts = await findWorkbookParts(archive)
    const context = {
      sharedStrings: await readSharedStrings(archive, parts.sharedStringsPath),
      dateStyles: await readDateStyles(archive, parts.stylesPath),
      startsIn1904: parts.startsIn1904,
    }
    for (const sheet of parts.sheets) {
      const table = await readSheet(archive, sheet, context, mostCharacters)
      if (table.columnNames.length > 0) yield table
    }
  } catch (error) {
    if (error instanceof LongReadError) throw error
    throw explainWorkbookError(error)
  }
}
