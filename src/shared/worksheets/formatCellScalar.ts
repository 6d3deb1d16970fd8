import { clamp } from '@/shared/clamp'
import type { CellFormat } from './cellFormat'
import type { CellScalar, DateScalar } from './cellScalar'
import { excelSerialToYmd, formatDateMediumFromYmd, formatYmdIso, type Ymd } from './dates'

export const DEFAULT_DECIMALS = { integer: 0, number: 2, currency: 2, percent: 1 } as const

export const clampDecimals = (decimals: number | undefined, fallback: number): number =>
  decimals !== undefined && Number.isFinite(decimals) ? clamp(Math.round(decimals), 0, 6) : fallback

/** Twelve digits hide the noise of binary fractions: 0.1 + 0.2 reads 0.3. A barcode has thirteen. */
const formatGeneralNumber = (value: number): string =>
  String(Number.isSafeInteger(value) ? value : Number(value.toPrecision(12)))

/** A number that rounds to zero has no sign. */
const formatNumberWithCommas = (value: number, decimals: number): string => {
  if (!(Math.abs(value) < 1e21)) return String(value)
  const [whole = '', fraction] = Math.abs(value).toFixed(decimals).split('.')
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, ',') + (fraction ? `.${fraction}` : '')
  return value < 0 && /[1-9]/.test(grouped) ? `-${grouped}` : grouped
}

const formatSerial = (serial: number, write: (ymd: Ymd) => string): string => {
  const ymd = excelSerialToYmd(serial)
  return ymd ? write(ymd) : formatGeneralNumber(serial)
}

const formatNumber = (value: number, format: CellFormat | undefined): string => {
  const preset = format?.numberFormat
  const grouped = (shown: number, fallback: number) =>
    formatNumberWithCommas(shown, clampDecimals(format?.decimals, fallback))
  switch (preset) {
    case 'integer':
    case 'number':
      return grouped(value, DEFAULT_DECIMALS[preset])
    case 'currency': {
      const text = grouped(value, DEFAULT_DECIMALS.currency)
      return text.startsWith('-') ? `-$${text.slice(1)}` : `$${text}`
    }
    case 'percent':
      return `${grouped(value * 100, DEFAULT_DECIMALS.percent)}%`
    case 'date_short':
      return formatSerial(value, formatYmdIso)
    case 'date_medium':
      return formatSerial(value, formatDateMediumFromYmd)
    default:
      return formatGeneralNumber(value)
  }
}

const formatDate = (date: DateScalar, format: CellFormat | undefined): string => {
  const preset = format?.numberFormat
  return preset === 'date_medium' || preset === 'number' || preset === 'integer'
    ? formatNumber(date.serial, format)
    : date.iso
}

/** The text that the grid shows, and that CSV files and the clipboard carry. */
export const formatCellScalar = (scalar: CellScalar, format?: CellFormat): string => {
  switch (scalar.kind) {
    case 'empty':
      return ''
    case 'error':
      return scalar.code
    case 'boolean':
      return scalar.value ? 'TRUE' : 'FALSE'
    case 'string':
      return scalar.value
    case 'date':
      return formatDate(scalar, format)
    case 'number':
      return formatNumber(scalar.value, format)
  }
}
