import { plainCellText } from '@/shared/grid/rows/cellText'
import { BLANK_LABEL } from './labels'

/** White space is not blank. */
export const isBlank = (value: unknown): value is undefined | null | '' =>
  value === undefined || value === null || value === ''

/** Tables of amounts have a dash where there is none. */
export const isDash = (value: unknown): boolean => typeof value === 'string' && /^\s*[-–—]\s*$/.test(value)

export const cellLabel = (value: unknown): string => (isBlank(value) ? BLANK_LABEL : plainCellText(value))
