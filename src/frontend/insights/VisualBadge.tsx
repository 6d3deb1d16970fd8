/*
 * Shows the label and colors that the visual type's lookup yields as a small tag. A type without a
 * badge renders nothing, so lists need no check of their own.
 */
import type { VisualType } from '@/shared/insights/visualType'
import { getInsightVisualBadge } from './insightVisuals'

/** The kind of an insight in a word, for lists. */
export const VisualBadge = ({ visualType }: { visualType: VisualType }) => {
  const badge = getInsightVisualBadge(visualType)
  return (
    badge && (
      <span
        style={{ background: badge.bg, color: badge.fg }}
        className="shrink-0 rounded-sm px-1.5 py-0.5 font-semibold text-2xs uppercase tracking-[0.04em]"
      >
        {badge.label}
      </span>
    )
  )
}
