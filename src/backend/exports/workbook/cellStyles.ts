import { getOrMake } from '@/shared/getOrMake'
import { escapeXml } from './escapeXml'
import { MAIN, XML } from './xmlNames'

/** Colours are eight hexadecimal digits, the opacity first. */
export interface CellStyle {
  /** A format code like "#,##0.00". */
  numberFormat?: string
  bold?: boolean
  italic?: boolean
  align?: 'left' | 'center' | 'right'
  fill?: string
  bottomBorder?: string
}

/** The numbers below belong to the built-in format codes. */
const FIRST_OWN_FORMAT = 164

/** A list of different elements of one kind. Other elements refer to them by their position. */
class ElementList {
  private readonly places = new Map<string, number>()

  constructor(...first: string[]) {
    for (const element of first) this.placeOf(element)
  }

  get elements(): string[] {
    return [...this.places.keys()]
  }

  placeOf(element: string): number {
    return getOrMake(this.places, element, () => this.places.size)
  }
}

const describeList = (tag: string, elements: string[]): string =>
  elements.length > 0 ? `<${tag} count="${elements.length}">${elements.join('')}</${tag}>` : ''

const describeFont = ({ bold, italic }: CellStyle): string =>
  `<font>${bold ? '<b/>' : ''}${italic ? '<i/>' : ''}<sz val="11"/><name val="Calibri"/><family val="2"/></font>`

const describeFill = (pattern: string, color = ''): string =>
  `<fill><patternFill patternType="${pattern}">${color && `<fgColor rgb="${color}"/>`}</patternFill></fill>`

const describeBorder = (color?: string): string => {
  const bottom = color ? `<bottom style="thin"><color rgb="${color}"/></bottom>` : '<bottom/>'
  return `<border><left/><right/><top/>${bottom}<diagonal/></border>`
}

const PLAIN = 'numFmtId="0" fontId="0" fillId="0" borderId="0"'

/** The styles of one workbook. It grows while the sheets are written, so it is described after them. */
export class StyleTable {
  private readonly codes = new ElementList()
  private readonly fonts = new ElementList(describeFont({}))
  /** The format fixes the first two fills. */
  private readonly fills = new ElementList(describeFill('none'), describeFill('gray125'))
  private readonly borders = new ElementList(describeBorder())
  private readonly formats = new ElementList(`<xf ${PLAIN} xfId="0"/>`)
  private readonly known = new Map<string, number>()

  indexOf(style: CellStyle): number {
    return getOrMake(this.known, JSON.stringify(style), () =>
      this.formats.placeOf(this.describeFormat(style)),
    )
  }

  *describe(): Generator<string> {
    const codes = this.codes.elements.map(
      (code, place) => `<numFmt numFmtId="${FIRST_OWN_FORMAT + place}" formatCode="${escapeXml(code)}"/>`,
    )
    yield `${XML}<styleSheet xmlns="${MAIN}">`
    yield describeList('numFmts', codes)
    yield describeList('fonts', this.fonts.elements)
    yield describeList('fills', this.fills.elements)
    yield describeList('borders', this.borders.elements)
    yield describeList('cellStyleXfs', [`<xf ${PLAIN}/>`])
    yield describeList('cellXfs', this.formats.elements)
    // Without it, LibreOffice shows plain cells in a font of its own.
    yield describeList('cellStyles', ['<cellStyle name="Normal" xfId="0" builtinId="0"/>'])
    yield '</styleSheet>'
  }

  private describeFormat(style: CellStyle): string {
    const { numberFormat, align, fill, bottomBorder } = style
    const attributes = [
      `numFmtId="${numberFormat ? FIRST_OWN_FORMAT + this.codes.placeOf(numberFormat) : 0}"`,
      `fontId="${this.fonts.placeOf(describeFont(style))}"`,
      `fillId="${fill ? this.fills.placeOf(describeFill('solid', fill)) : 0}"`,
      `borderId="${this.borders.placeOf(describeBorder(bottomBorder))}"`,
      'xfId="0" applyNumberFormat="1" applyFont="1" applyFill="1" applyBorder="1" applyAlignment="1"',
    ]
    const alignment = align ? `<alignment horizontal="${escapeXml(align)}" vertical="center"/>` : ''
    return `<xf ${attributes.join(' ')}>${alignment}</xf>`
  }
}
