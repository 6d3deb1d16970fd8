/*
 * Stacks an editor over its results with a draggable divider between them. What it keeps is the
 * results' share as a percentage, so the split follows when the height of the container changes;
 * the splitter works in pixels, and each value is converted on its way in and out. While the shown
 * tab is maximized the editor is hidden but stays mounted, and the splitter is left out.
 */
import { type ReactNode, useState } from 'react'
import {
  clampResultsPct,
  loadResultsPct,
  RESULTS_DEFAULT_PCT,
  RESULTS_MAX_PCT,
  RESULTS_MIN_PCT,
  saveResultsPct,
} from '@/frontend/grids/resultsSplit'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Splitter } from '@/frontend/ui/Splitter'
import { useSize } from '@/frontend/ui/useSize'
import { useShownSqlTab } from './useShownSqlTab'

interface ResultsSplitProps {
  editor: ReactNode
  results: ReactNode
}

/** The query above, its results below; or the results alone. */
export const ResultsSplit = ({ editor, results }: ResultsSplitProps) => {
  const maximized = useShownSqlTab(({ resultsMaximized = false }) => resultsMaximized)
  const { ref, height } = useSize()
  const [resultsHeightPct, setResultsHeightPct] = useState(loadResultsPct)
  const pixels = (share: number) => (share / 100) * height
  // A height of 0 cannot be divided by, so until there is one the share stays as it is. With a
  // height of 800, a size of 320 gives 40 before clamping.
  const shareOf = (size: number) => (height > 0 ? clampResultsPct((size / height) * 100) : resultsHeightPct)
  return (
    <div ref={ref} className="flex min-h-0 flex-1 flex-col">
      <div className="min-h-20 flex-1" hidden={maximized}>
        {editor}
      </div>
      {!maximized && (
        <Tooltip text="Drag to resize results · Double-click to reset">
          <div className="shrink-0">
            <Splitter
              aria-label="Resize results grid"
              axis="y"
              pane="after"
              size={pixels(resultsHeightPct)}
              min={pixels(RESULTS_MIN_PCT)}
              max={pixels(RESULTS_MAX_PCT)}
              initial={pixels(RESULTS_DEFAULT_PCT)}
              onResize={(size) => setResultsHeightPct(shareOf(size))}
              onResized={(size) => saveResultsPct(shareOf(size))}
            />
          </div>
        </Tooltip>
      )}
      <div className="min-h-24 shrink" style={{ flexBasis: maximized ? '100%' : `${resultsHeightPct}%` }}>
        {results}
      </div>
    </div>
  )
}
