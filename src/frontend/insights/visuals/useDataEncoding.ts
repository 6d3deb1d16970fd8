import { useShallow } from 'zustand/react/shallow'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'

const withoutLook = ({ colorConfig, showLegend, showDataLabels, smoothLine, ...shelves }: InsightEncoding) =>
  shelves

/** The encoding for an engine: the very same record while only colours, legend and labels change. */
export const useDataEncoding = (encoding: InsightEncoding): InsightEncoding =>
  useShallow(withoutLook)(encoding)
