/*
 * Draws the buttons that pick one result set out of several, and the button they are built from.
 * Up to 500 results are plain buttons in the flow of the parent; a longer list gets a scroller of
 * its own that draws just the rows in sight. Both ways build their buttons with the same function,
 * so numbers, row counts and the pressed state agree.
 */
import type { MessageSquareText } from 'lucide-react'
import { useRef } from 'react'
import { Button } from '@/frontend/ui/Button'
import { bringIntoView } from '@/frontend/ui/bringIntoView'
import { useRowWindow } from '@/frontend/ui/useRowWindow'
import { useSize } from '@/frontend/ui/useSize'
import type { ResultSet } from '@/shared/data/queryResult'

interface ChoiceProps {
  chosen: boolean
  icon?: typeof MessageSquareText
  onClick: () => void
  children: string
}

export const Choice = ({ chosen, ...rest }: ChoiceProps) => (
  <Button
    // A choice makes the toolbar anew, which would begin at the first result again.
    ref={chosen ? bringIntoView : null}
    size="small"
    variant={chosen ? 'standard' : 'quiet'}
    aria-pressed={chosen}
    className="tabular-nums"
    {...rest}
  />
)

/** False after a statement that changes something. */
export const hasColumns = (resultSet: ResultSet | undefined): boolean => Boolean(resultSet?.columns.length)

interface ResultChoicesProps {
  resultSets: ResultSet[]
  shownAt: number
  /** False while the messages are shown instead. */
  isChosen: boolean
  onChoose: (at: number) => void
}

/**
 * The place in the whole list is kept for a slice too: with from = 8, the first button has at = 8
 * and reads "Result 9". Without an end, the slice runs to the last result.
 */
const choicesOf = ({ resultSets, shownAt, isChosen, onChoose }: ResultChoicesProps, from = 0, to?: number) =>
  resultSets.slice(from, to).map((each, index) => {
    const at = from + index
    const rows = hasColumns(each) ? ` (${each.rowCount.toLocaleString()})` : ''
    return (
      <Choice key={at} chosen={isChosen && at === shownAt} onClick={() => onChoose(at)}>
        {`Result ${at + 1}${rows}`}
      </Choice>
    )
  })

/**
 * In pixels. A width of 640 gives floor(640 / 150) = 4 columns, so 1,001 results take ceil(1001 /
 * 4) = 251 rows.
 */
const WIDTH = 150
const HEIGHT = 30

const LongList = (props: ResultChoicesProps) => {
  const scroller = useRef<HTMLDivElement>(null)
  const { ref, width } = useSize()
  // A width below 150 would give 0 columns, and the row count below would divide by zero.
  const columns = Math.max(1, Math.floor(width / WIDTH))
  const { height, shownRows } = useRowWindow(scroller, {
    count: Math.ceil(props.resultSets.length / columns),
    rowHeight: () => HEIGHT,
    keptRow: Math.floor(props.shownAt / columns),
  })
  return (
    <div ref={scroller} className="max-h-15 w-screen max-w-full overflow-y-auto">
      <div ref={ref} className="relative" style={{ height }}>
        {shownRows.map(({ index, start }) => (
          <div
            key={index}
            className="absolute grid w-full items-center justify-items-start"
            style={{ top: start, height: HEIGHT, gridTemplateColumns: `repeat(${columns}, 1fr)` }}
          >
            {choicesOf(props, index * columns, (index + 1) * columns)}
          </div>
        ))}
      </div>
    </div>
  )
}

/** One for each statement of a script. Of thousands, only those in sight are drawn. */
export const ResultChoices = (props: ResultChoicesProps) =>
  props.resultSets.length > 500 ? <LongList {...props} /> : choicesOf(props)
