import { formatExportNumber } from '@/shared/insights/numbers/formatExportNumber'
import type { DecompTreeResult } from './decompTree'

/** A value of the tree's measure: the same text on the screen and in every export. */
export const formatDecompNumber = (
  value: number | null,
  { measureFormat, numberScale }: Pick<DecompTreeResult, 'measureFormat' | 'numberScale'>,
  compact = false,
): string => formatExportNumber(value, measureFormat, { compact, isFraction: numberScale.isFraction })
