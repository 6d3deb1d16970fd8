import { formatExportNumber } from '@/shared/insights/numbers/formatExportNumber'
import type { DecompTreeResult } from './decompTree'

/** A value of the tree's measure: the same text on the screen and in every export. */
export const formatDecompNumber = (
  value: number | null,
  { measureFormat: format = {}, numberScale }: Pick<DecompTreeResult, 'measureFormat' | 'numberScale'>,
  compact = false,
): string => {
  const magnitude = Math.abs(value ?? 0)
  const isShortened = compact ? magnitude >= 1000 : format.style === 'currency' && magnitude >= 1_000_000
  // "No decimals" means no cents. Applied to millions, "$4M" would split into "$3M" and "$490K".
  const decimals = isShortened && format.decimals === 0 ? undefined : format.decimals
  return formatExportNumber(value, { ...format, decimals }, { compact, isFraction: numberScale.isFraction })
}
