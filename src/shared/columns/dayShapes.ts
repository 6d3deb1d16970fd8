import type { DateFormat } from './columnFormat'
import type { ColumnShape } from './columnShape'

const PARTS: Record<string, string> = {
  '%d': String.raw`(?:0?[1-9]|[12]\d|3[01])`,
  '%m': '(?:0?[1-9]|1[0-2])',
  '%b': '[A-Za-z]{3}',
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

/** "20240315" */
export const COMPACT_DAYS: ColumnShape = {
  pattern: String.raw`(?:19|20)\d\d(?:0[1-9]|1[0-2])(?:0[1-9]|[12]\d|3[01])`,
  formats: [{ type: 'date', layout: '%Y%m%d' }],
}

export const ISO_DAYS: ColumnShape[] = [
  { pattern: ISO_DAY, formats: [{ type: 'date' }] },
  { pattern: `${ISO_DAY}|${ISO_MOMENT}`, formats: [{ type: 'date', clock: 'local' }] },
  {
    pattern: String.raw`${ISO_MOMENT} ?(?:Z|UTC|[-+]\d\d(?::?\d\d)?)`,
    formats: [{ type: 'date', clock: 'zoned' }],
  },
  { pattern: CLOCK + SECONDS, formats: [{ type: 'time' }] },
]

const CLOCK_RE = /^(.*?)(?:(,? )\d\d?:\d\d(:\d\d)?(?:( ?)[ap]m)?)?$/i
/** "13.03.2024", "3/13/24", "13. 3. 2024", "2024.03.13." */
const DAY_RE = /^(\d{1,4})([./-] ?)\d\d?\2(\d{1,4})(\.?)$/
/** "13-Mar-24", "13 Mar 2024" */
const NAMED_MONTH_RE = /^\d\d?([ -])[a-z]{3}\1(\d\d){1,2}$/i

/** The shapes of days that are written like this one. */
export const shapesOfDays = (text = ''): ColumnShape[] => {
  const [, day = '', gap, seconds, half] = CLOCK_RE.exec(text) ?? []
  const clock = `${half === undefined ? '%H' : '%I'}:%M${seconds ? ':%S' : ''}${half === undefined ? '' : `${half}%p`}`
  const write = (layout: string): DateFormat =>
    gap ? { type: 'date', layout: layout + gap + clock, clock: 'local' } : { type: 'date', layout }
  const sure = (format: DateFormat): ColumnShape => ({
    pattern: patternOf(format.layout ?? ''),
    formats: [format],
    proof: 'sure',
  })
  const [, gapOfName] = NAMED_MONTH_RE.exec(day) ?? []
  if (gapOfName) return [sure(write(['%d', '%b', /\d{4}$/.test(day) ? '%Y' : '%y'].join(gapOfName)))]
  if (/^[a-z]{3} \d\d?, \d{4}$/i.test(day)) return [sure(write('%b %d, %Y'))]

  const [, first = '', mark = '', last = '', end = ''] = DAY_RE.exec(day) ?? []
  const order = (...parts: string[]) => write(parts.join(mark) + end)
  if (!mark) return []
  if (first.length === 4) return [sure(order('%Y', '%m', '%d'))]
  const year = last.length === 4 ? '%Y' : '%y'
  const dayFirst = order('%d', '%m', year)
  // Nobody writes the month first with points.
  if (mark.startsWith('.') && year === '%Y') return [sure(dayFirst)]
  const monthFirst = order('%m', '%d', year)
  const unclear = patternOf((dayFirst.layout ?? '').replace('%d', '%m'))
  /** Monthly figures as spreadsheets save them */
  const firsts = (format: DateFormat, other: DateFormat): ColumnShape => ({
    pattern: patternOf((format.layout ?? '').replace('%d', '0?1')),
    formats: [format, other],
    proof: 'likely',
    isMonthly: true,
  })
  return [
    ...(mark.startsWith('.') ? [] : [firsts(monthFirst, dayFirst)]),
    firsts(dayFirst, monthFirst),
    { pattern: unclear, formats: [dayFirst, monthFirst] },
    sure(dayFirst),
    sure(monthFirst),
  ]
}
