/*
 * Shows count, sum and average of the selected cells, with minimum and maximum on demand, and
 * copies a figure when it is clicked. The figures are recomputed when the cells or the selected
 * range change, then formatted for display. A toast reports whether the copying worked.
 */
import { ChevronDown, ChevronUp } from 'lucide-react'
import { useMemo, useState } from 'react'
import { showToast } from '@/frontend/shell/toasts'
import { Button } from '@/frontend/ui/Button'
import { copyText } from '@/frontend/ui/clipboard/copyText'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { keepFocus, useScene, useSelectedRange } from '@/frontend/worksheets/worksheetContext'
import { computeSelectionStats } from '@/shared/worksheets/selectionStats'

export const formatStatNumber = (value: number): string => {
  // Infinity and NaN have no useful digits to show.
  if (!Number.isFinite(value)) return '—'
  // Large numbers get two decimals, smaller ones four. The size is tested before rounding, so
  // 999.99999 takes the second way and still comes out as 1000. Cutting to ten significant digits
  // first removes the noise of binary fractions, as in 0.1 + 0.2.
  return Math.abs(value) >= 1000
    ? value.toLocaleString(undefined, { maximumFractionDigits: 2, useGrouping: true })
    : Number(value.toPrecision(10)).toLocaleString(undefined, { maximumFractionDigits: 4 })
}

export const copyStat = async (label: string, text: string): Promise<void> => {
  if (await copyText(text)) showToast(`Copied ${label}: ${text}`)
  else showToast(`Failed to copy ${label}`, 'error')
}

interface StatProps {
  label: string
  /** The full name, if the label is a short form. */
  name?: string
  shown: string
  /**
   * What goes to the clipboard, if it differs from what is shown: a count is shown with the
   * locale's grouping but copied as plain digits.
   */
  copied?: string
}

const Stat = ({ label, name = label, shown, copied = shown }: StatProps) => (
  <Tooltip text={`Click to copy ${name}`}>
    <Button variant="muted" size="small" onMouseDown={keepFocus} onClick={() => void copyStat(label, copied)}>
      {label}: <span className="font-medium font-mono text-strong">{shown}</span>
    </Button>
  </Tooltip>
)

/** What the selected cells come to. */
export const QuickStats = () => {
  const cells = useScene(({ sheet }) => sheet.cells)
  const range = useSelectedRange()
  const { count, sum, avg, min, max } = useMemo(() => computeSelectionStats({ cells }, range), [cells, range])
  const [showsExtremes, setShowsExtremes] = useState(false)
  // Must stay below the hooks, which have to run on every render. The choice to show the extremes
  // survives an empty selection, because the component stays mounted.
  if (count === 0) return null
  return (
    <>
      <Stat label="Count" shown={count.toLocaleString()} copied={String(count)} />
      {avg !== undefined && min !== undefined && max !== undefined && (
        <>
          <Stat label="Sum" shown={formatStatNumber(sum)} />
          <Stat label="Avg" name="Average" shown={formatStatNumber(avg)} />
          {showsExtremes && (
            <>
              <Stat label="Min" shown={formatStatNumber(min)} />
              <Stat label="Max" shown={formatStatNumber(max)} />
            </>
          )}
          <IconButton
            icon={showsExtremes ? ChevronUp : ChevronDown}
            label="Toggle Min and Max stats"
            tooltip={showsExtremes ? 'Hide Min & Max' : 'Show Min & Max'}
            size="small"
            aria-expanded={showsExtremes}
            onMouseDown={keepFocus}
            onClick={() => setShowsExtremes(!showsExtremes)}
          />
        </>
      )}
    </>
  )
}
