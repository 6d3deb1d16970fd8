import { createRowReader } from '@/providers/common/cellValues'
import { nameDuckDbColumns } from '@/providers/duckdb/loadRowsIntoDuckDbTable'
import { LongReadError, type SourceTable } from '@/providers/duckdb/sourceTable'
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
  let labels: string[] | undefined
  const unlabelled = new Set<number>()
  const rows: SheetValue[][] = []
  let characters = 0
  await readSheetRows(archive, path, context, (_rowNumber, values) => {
    if (!labels) {
      if (values.some((value) => readLabel(value) !== '')) labels = Array.from(values, readLabel)
      return
    }
    const labelCount = labels.length
    let hasValue = false
    values.forEach((value, place) => {
      const cell = readCell(value)
      if (cell === null || cell === '') return
      hasValue = true
      characters += typeof cell === 'string' ? cell.length : 1
      if (place >= labelCount) unlabelled.add(place)
    })
    if (characters > mostCharacters) throw new LongReadError()
    if (hasValue) rows.push(values)
  })

  const places = [...(labels?.keys() ?? []), ...[...unlabelled].sort((a, b) => a - b)]
  if (rows.length * places.length > mostCharacters) throw new LongReadError()
  const columnNames = nameDuckDbColumns(places.map((place) => labels?.[place] || `Column_${place + 1}`))
  const readRow = createRowReader(columnNames)
  return {
    name,
    columnNames,
    rows: rows.map((values) => readRow(places.map((place) => readCell(values[place])))),
  }
}

/** The sheets of a workbook that hold data. The first row that holds a value names the columns. */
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
