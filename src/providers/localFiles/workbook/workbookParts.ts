/*
 * Finds the parts of a workbook by following relationships, so no path inside the archive is taken
 * for granted. The top relationships lead to the main part, whose own relationships must be read
 * before it is scanned, because each sheet there gives just an id to look up. A file whose main
 * part is absent, isn't XML or holds no `workbook` element ends in a `WorkbookFormatError`.
 */
import { WorkbookFormatError } from './workbookErrors'
import { createXmlScanner, readAttribute } from './xmlScanner'
import type { ZipArchive } from './zipArchive'

export interface SheetPart {
  name: string
  path: string
}

interface WorkbookParts {
  /** In the order of the workbook. */
  sheets: SheetPart[]
  sharedStringsPath: string | undefined
  stylesPath: string | undefined
  /** Days count from 1904, as they once did on another system. */
  startsIn1904: boolean
}

interface Relationship {
  id: string
  /**
   * The last step of the type's address, such as `worksheet`.
   */
  kind: string
  path: string
}

/** Targets count from the folder of the part that names them, or from the top with a slash in front. */
const resolveTarget = (partPath: string, target: string): string =>
  decodeURIComponent(new URL(target, `file:///${partPath}`).pathname.slice(1))

const readRelationships = async (archive: ZipArchive, partPath: string): Promise<Relationship[]> => {
  const relationships: Relationship[] = []
  const scan = createXmlScanner({
    open: (name, attributes) => {
      // An external target lies outside the archive, so it has no part to read.
      if (name !== 'Relationship' || readAttribute(attributes, 'TargetMode') === 'External') return
      const type = readAttribute(attributes, 'Type') ?? ''
      relationships.push({
        id: readAttribute(attributes, 'Id') ?? '',
        kind: type.slice(type.lastIndexOf('/') + 1),
        path: resolveTarget(partPath, readAttribute(attributes, 'Target') ?? ''),
      })
    },
  })
  // `xl/book.xml` has its relationships in `xl/_rels/book.xml.rels`. An empty path gives
  // `_rels/.rels`, those of the whole archive.
  const nameStart = partPath.lastIndexOf('/') + 1
  await archive.readText(`${partPath.slice(0, nameStart)}_rels/${partPath.slice(nameStart)}.rels`, scan)
  return relationships
}

export const findWorkbookParts = async (archive: ZipArchive): Promise<WorkbookParts> => {
  const main = (await readRelationships(archive, '')).find(({ kind }) => kind === 'officeDocument')
  // Also throws without a main part, as `main?.` then gives `undefined`.
  if (!main?.path.endsWith('.xml')) throw new WorkbookFormatError()
  const relationships = await readRelationships(archive, main.path)
  const findPath = (kind: string) => relationships.find((relationship) => relationship.kind === kind)?.path

  const sheets: SheetPart[] = []
  let isWorkbook = false
  let startsIn1904 = false
  const scan = createXmlScanner({
    open: (name, attributes) => {
      if (name === 'workbook') isWorkbook = true
      if (name === 'workbookPr') startsIn1904 = /^(1|true)$/.test(readAttribute(attributes, 'date1904') ?? '')
      if (name !== 'sheet') return
      // Finds `r:id` under whatever prefix, but not `sheetId`, since a space or colon must stand
      // before the name.
      const id = readAttribute(attributes, 'id')
      const part = relationships.find((relationship) => relationship.id === id)
      // Other sheets hold nothing but a chart.
      if (part?.kind === 'worksheet') {
        sheets.push({ name: readAttribute(attributes, 'name') ?? '', path: part.path })
      }
    },
  })
  await archive.readText(main.path, scan)
  // Other Office documents have an `officeDocument` part in XML too, but with another root
  // element.
  if (!isWorkbook) throw new WorkbookFormatError()
  return {
    sheets,
    sharedStringsPath: findPath('sharedStrings'),
    stylesPath: findPath('styles'),
    startsIn1904,
  }
}
