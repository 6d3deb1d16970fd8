/*
 * Estimates a label's width from the text its own formatter writes.
 */
import { isRecord } from '@/shared/isRecord'
import type { Part } from './optionParts'

/** In pixels, of a digit in a label. */
const DIGIT_WIDTH = 6

export const readMark = (mark: unknown): unknown => (isRecord(mark) ? mark.value : mark)

export const measureLabel = ({ data, label }: Part, dataIndex: number): number => {
  if (!Array.isArray(data) || !isRecord(label) || typeof label.formatter !== 'function') return 0
  // Counts characters, so "$1.2K" gives 30, whatever the font.
  return label.formatter({ dataIndex, value: readMark(data[dataIndex]) }).length * DIGIT_WIDTH
}
