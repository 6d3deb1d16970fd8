/*
 * Turns a cell's scalar and its optional format into text. The kind of the scalar picks the
 * branch: numbers go through the preset of the format, and dates join them there by their serial
 * for three presets and keep their own text otherwise. The signs for groups and decimals are
 * handed down with every number, so the same code writes both the fixed English form and a local
 * one.
 */
import { clamp } from '@/shared/clamp'
import type { LocalForms } from '@/shared/localForms'
import type { CellFormat } from './cellFormat'
import type { CellScalar, DateScalar } from './cellScalar'
import { excelSerialToYmd, formatDateMediumFromYmd, formatYmdIso, type Ymd } from './dates'

export const DEFAULT_DECIMALS = { integer: 0, number: 2, currency: 2, percent: 1 } as const

/**
 * Rounds before it limits: 2.5 gives 3, and 9 gives 6. NaN and the infinities take the fallback,
 * as undefined does.
 */
export const clampDecimals = (decimals: number | undefined, fallback: number): number =>
  decimals !== undefined && Number.isFinite(decimals) ? clamp(Math.round(decimals), 0, 6) : fallback

/** Twelve digits hide the noise of binary fractions: 0.1 + 0.2 reads 0.3. A barcode has thirteen. */
const formatGeneralNumber = (value: number): string =>
  String(Number.isSafeInteger(value) ? value : Number(value.toPrecision(12)))

type NumberSigns = Pick<LocalForms, 'group' | 'decimal'>

const ENGLISH: NumberSigns = { group: ',', decimal: '.' }

/** A number that rounds to zero has no sign. */
const formatGroupedNumber = (value: number, decimals: number, { group, decimal }: NumberSigns): string => {
  // The negated test lets NaN in here too. From 1e21 on, toFixed writes an exponent, which has no
  // thousands to group.
  if (!(Math.abs(value) < 1e21)) return String(value).replace('.', decimal)
  const [whole = '', fraction] = Math.abs(value).toFixed(decimals).split('.')
  // A sign goes wherever the digits left up to the end are a multiple of three: 1234567 becomes
  // 1,234,567. The \B keeps one from standing before the first digit of 123456.
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, group) + (fraction ? decimal + fraction : '')
  return value < 0 && /[1-9]/.test(grouped) ? `-${grouped}` : grouped
}

const formatSerial = (serial: number, write: (ymd: Ymd) => string): string => {
  const ymd = excelSerialToYmd(serial)
  return ymd ? write(ymd) : formatGeneralNumber(serial)
}

const formatNumber = (value: number, format: CellFormat | undefined, signs: NumberSigns): string => {
  const preset = format?.numberFormat
  const grouped = (shown: number, fallback: number) =>
    formatGroupedNumber(shown, clampDecimals(format?.decimals, fallback), signs)
  switch (preset) {
    case 'integer':
    case 'number':
      return grouped(value, DEFAULT_DECIMALS[preset])
    case 'currency': {
      const text = grouped(value, DEFAULT_DECIMALS.currency)
      // The minus goes before the dollar sign: -5 reads -$5.00.
      return text.startsWith('-') ? `-$${text.slice(1)}` : `$${text}`
    }
    case 'percent':
      return `${grouped(value * 100, DEFAULT_DECIMALS.percent)}%`
    case 'date_short':
      return formatSerial(value, formatYmdIso)
    case 'date_medium':
      return formatSerial(value, formatDateMediumFromYmd)
    default:
      return formatGeneralNumber(value).replace('.', signs.decimal)
  }
}

const formatDate = (date: DateScalar, format: CellFormat | undefined, signs: NumberSigns): string => {
  const preset = format?.numberFormat
  // Under any other preset, currency and percent included, a date keeps its iso text.
  return preset === 'date_medium' || preset === 'number' || preset === 'integer'
    ? formatNumber(date.serial, format, signs)
    : date.iso
}

/** The text that formulas read and CSV files carry, wherever the window stands. With other signs, what it shows. */
export const formatCellScalar = (
  scalar: CellScalar,
  format?: CellFormat,
  signs: NumberSigns = ENGLISH,
): string => {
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
      return formatDate(scalar, format, signs)
    case 'number':
      return formatNumber(scalar.value, format, signs)
  }
}
