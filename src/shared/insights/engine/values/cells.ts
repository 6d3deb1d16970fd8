import { plainCellText } from '@/shared/grid/rows/cellText'
import { BLANK_LABEL } from './labels'

/** White space is not blank. */
export const isBlank = (value: unknown): value is undefined | null | '' =>
  value === undefined || value === null || value === ''

export const cellLabel = (value: unknown): string => (isBlank(value) ? BLANK_LABEL : plainCellText(value))
