import type { DateFormat } from './columnFormat'
import type { ColumnShape } from './columnShape'

const PARTS: Record<string, string> = {
  '%d': String.raw`(?:0?[1-9]|[12]\d|3[01])`,
  '%m': '(?:0?[1-9]|1[0-2])',
  '%Y': String.raw`\d{4}`,
  // The years between may lie in either century.
  '%y': String.raw`(?:[0-3]\d|[7-9]\d)`,
  '%H': String.raw`(?:[01]?\d|2[0-3])`,
  '%I': '(?:0?[1-9]|1[0-2])',
  '%M': String.raw`[0-5]\d`,
  '%S': String.raw`[0-5]\d`,
  '%p': '[aApP][mM]',
}

const patternOf = (layout: string): string =>
  layout.replaceAll('.', String.raw`\.`).replace(/%\w/g, (part) => PARTS[part] ?? part)

const CLOCK = patternOf('%H:%M')
const SECONDS = String.raw`${patternOf(':%S')}(?:\.\d{1,9})?`
const ISO_DAY = String.raw`\d{4}-\d\d-\d\d`
const ISO_MOMENT = `${ISO_DAY}[T ]${CLOCK}(?:${SECONDS})?`

export const ISO_DAYS: ColumnShape[] = [
  { pattern: ISO_DAY, formats: [{ type: 'date' }] },
  { pattern: `${ISO_DAY}|${ISO_MOMENT}`, formats: [{ type: 'date', clock: 'local' }] },
  {
    pattern: String.raw`${ISO_MOMENT}(?:Z|[-+]\d\d(?::?\d\d)?)`,
    formats: [{ type: 'date', clock: 'zoned' }],
  },
  { pattern: CLOCK + SECONDS, formats: [{ type: 'time' }] },
]

/** "13.03.2024", "3/13/24, 2:30 PM", "13. 3. 2024", "2024.03.13." */
const WRITTEN_DAY_RE = /^(\d{1,4})([./-] ?)\d\d?\2(\d{1,4})(\.?)(?:(,? )\d\d?:\d\d(:\d\d)?( ?)([ap]m)?)?$/i

/** The shapes of days that are written like this one. */
export const shapesOfDays = (text = ''): ColumnShape[] => {
  const [, first = '', mark = '', last = '', end = '', gap, seconds, space = '', half] =
    WRITTEN_DAY_RE.exec(text) ?? []
  if (!mark) return []
  const clock = gap && `${gap}${half ? '%I' : '%H'}:%M${seconds ? ':%S' : ''}${half ? `${space}%p` : ''}`
  const write = (...parts: string[]): DateFormat => ({
    type: 'date',
    layout: `${parts.join(mark)}${end}${clock ?? ''}`,
    ...(clock && { clock: 'local' }),
  })
  const sure = (format: DateFormat): ColumnShape => ({
    pattern: patternOf(format.layout ?? ''),
    formats: [format],
    proof: 'sure',
  })
  if (first.length === 4) return [sure(write('%Y', '%m', '%d'))]
  const year = last.length === 4 ? '%Y' : '%y'
  const dayFirst = write('%d', '%m', year)
  const hasPoints = mark.startsWith('.')
  // Nobody writes the month first with points, but a short year may be the first part.
  if (hasPoints && year === '%Y') return [sure(dayFirst)]
  const yearFirst = write('%y', '%m', '%d')
  const other = hasPoints ? yearFirst : write('%m', '%d', year)
  const unclear = patternOf((dayFirst.layout ?? '').replace('%d', '%m'))
  const shapes: ColumnShape[] = [
    { pattern: unclear, formats: [dayFirst, other] },
    sure(dayFirst),
    sure(other),
  ]
  return year === '%y' ? [...shapes, sure(yearFirst)] : shapes
}
