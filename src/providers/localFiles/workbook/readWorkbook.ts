import { createRowReader } from '@/providers/common/cellValues'
import { nameDuckDbColumns } from '@/providers/duckdb/loadRowsIntoDuckDbTable'
import { LongReadError, type SourceTable } from '@/providers/duckdb/sourceTable'
import { findHeadings, HEADER_SAMPLE } from '@/providers/localFiles/findHeadings'
import { readCellStyles } from './cellStyles'
import { type CellContext, readSheetRows, type SheetValue } from './readSheetRows'
import { readSharedStrings } from './sharedStrings'
import { explainWorkbookError, requireWorkbookFormat } from './workbookErrors'
import { findWorkbookParts, type SheetPart } from './workbookParts'
import { openZipArchive, type ZipArchive } from './zipArchive'

const isDate = (value: SheetValue | undefined): value is { date: string } =>
  typeof value === 'object' && value !== null && 'date' in value

const readCell = (value: SheetValue | undefined) => {
  if (isDate(value)) return value.date
  return value === undefined || typeof value === 'object' ? null : value
}

const readLabel = (value: SheetValue | undefined): string => {
  const isError = typeof value === 'object' && value !== null && 'error' in value
  return (isError ? value.error : String(readCell(value) ?? '')).trim()
}

/** A row has holes for empty cells, which `map` would skip. */
const toLabels = (values: SheetValue[]): string[] => Array.from(values, readLabel)

const holdsValue = (cell: ReturnType<typeof readCell>): boolean => cell !== null && cell !== ''

const readSheet = async (
  archive: ZipArchive,
  { name, path }: SheetPart,
  context: CellContext,
  mostCharacters: number,
): Promise<SourceTable> => {
  const rows: SheetValue[][] = []
  let characters = 0
  await readSheetRows(archive, path, context, (values) => {
    if (rows.length === 0) {
      if (toLabels(values).some((label) => label !== '')) rows.push(values)
      return
    }
    const cells = values.map(readCell).filter(holdsValue)
    for (const cell of cells) characters += typeof cell === 'string' ? cell.length : 1
    if (characters > mostCharacters) throw new LongReadError()
    if (cells.length > 0) rows.push(values)
  })

  const { headerRow, names: labels, linesAbove } = findHeadings(rows.slice(0, HEADER_SAMPLE).map(toLabels))
  const dataRows = rows.slice(headerRow + 1)
  const unlabelled = new Set<number>()
  for (const values of dataRows) {
    for (let place = labels.length; place < values.length; place += 1) {
      if (holdsValue(readCell(values[place]))) unlabelled.add(place)
    }
  }
  const places = [...labels.keys(), ...[...unlabelled].sort((a, b) => a - b)]
  if (dataRows.length * places.length > mostCharacters) throw new LongReadError()
  const columnNames = nameDuckDbColumns(places.map((place) => labels[place] || `Column_${place + 1}`))
  const readRow = createRowReader(columnNames)
  return {
    name,
    columnNames,
    sourceColumns: places.map((place) =>
      dataRows.some((values) => isDate(values[place])) ? { dataType: 'date' } : {},
    ),
    rows: dataRows.map((values) => readRow(places.map((place) => readCell(values[place])))),
    linesAbove,
  }
}

/** The sheets of a workbook that hold data. The first row that holds a value names the columns, unless that is a title. */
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
      cellStyles: await readCellStyles(archive, parts.stylesPath),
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
