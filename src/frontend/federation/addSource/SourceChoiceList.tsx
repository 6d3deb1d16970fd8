import { Check, CodeXml, Table2 } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, useId, useRef } from 'react'
import { cx } from '@/frontend/ui/cx'
import { SearchField } from '@/frontend/ui/SearchField'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { useRowWindow } from '@/frontend/ui/useRowWindow'
import { clamp } from '@/shared/clamp'
import type { SourceChoice, SourceKind } from './sourceChoices'

const ROW_HEIGHT = 42
const STEPS: Partial<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1, PageDown: 4, PageUp: -4 }

const KINDS = {
  table: { icon: Table2, placeholder: 'Filter tables and views…', none: 'No matching tables or views.' },
  saved_query: {
    icon: CodeXml,
    placeholder: 'Filter saved queries…',
    none: 'No saved queries for this connection yet.',
  },
}

interface SourceChoiceListProps {
  kind: SourceKind
  choices: SourceChoice[]
  chosen: SourceChoice | undefined
  onChoose: (choice: SourceChoice) => void
  search: string
  onSearch: (search: string) => void
  /** In place of the rows. */
  notice: ReactNode
}

/** A filter and the rows that it leaves. The arrow keys choose, from the filter too. */
export const SourceChoiceList = ({
  kind,
  choices,
  chosen,
  onChoose,
  search,
  onSearch,
  notice,
}: SourceChoiceListProps) => {
  const { icon: Icon, placeholder, none } = KINDS[kind]
  const id = useId()
  const scroller = useRef<HTMLDivElement>(null)
  const wanted = search.trim().toLowerCase()
  const shown = choices.filter(({ searchText }) => searchText.includes(wanted))
  const at = chosen ? shown.indexOf(chosen) : -1
  const { height, shownRows, scrollToRow } = useRowWindow(scroller, {
    count: shown.length,
    rowHeight: () => ROW_HEIGHT,
    keptRow: at,
  })

  const onKeyDown = (event: KeyboardEvent) => {
    const step = event.key === 'Enter' && at < 0 ? 1 : STEPS[event.key]
    const index = clamp(at + (step ?? 0), 0, shown.length - 1)
    const next = step && shown[index]
    if (!next) return
    event.preventDefault()
    onChoose(next)
    scrollToRow(index)
  }
  const keys = { onKeyDown, 'aria-activedescendant': at < 0 ? undefined : `${id}-${at}` }

  const drawRow = (choice: SourceChoice, index: number) => (
    // biome-ignore lint/a11y/useFocusableInteractive: the focus stays in the list, which names the chosen row
    // biome-ignore lint/a11y/useKeyWithClickEvents: the list's keys choose it
    <div
      key={index}
      id={`${id}-${index}`}
      role="option"
      aria-selected={index === at}
      onClick={() => onChoose(choice)}
      style={{ top: index * ROW_HEIGHT, height: ROW_HEIGHT }}
      className={cx(
        'absolute inset-x-0 flex items-center gap-2.5 rounded-md px-2.5',
        index === at ? 'bg-pick' : 'hover:bg-hover',
      )}
    >
      <Icon className="text-muted" />
      <span className="min-w-0 flex-1">
        <TruncateMiddle className="font-medium leading-4.5">{choice.title}</TruncateMiddle>
        <Truncate className={cx('text-secondary text-xs', kind === 'saved_query' && 'font-mono')}>
          {choice.detail}
        </Truncate>
      </span>
      {index === at && <Check className="text-accent" />}
    </div>
  )

  return (
    <>
      <SearchField
        label="Filter objects"
        placeholder={placeholder}
        value={search}
        onChange={onSearch}
        aria-controls={id}
        {...keys}
      />
      <div className="relative h-[clamp(110px,100vh-540px,240px)] rounded-lg border border-hairline">
        <div
          ref={scroller}
          id={id}
          role="listbox"
          aria-label="Objects to stage"
          tabIndex={shown.length > 0 ? 0 : -1}
          className="h-full overflow-y-auto rounded-lg p-1"
          {...keys}
        >
          <div className="relative" style={{ height }}>
            {shownRows.map(({ index }) => shown[index] && drawRow(shown[index], index))}
          </div>
        </div>
        {shown.length === 0 && (
          <div
            role="status"
            className="absolute inset-0 flex items-center-safe justify-center gap-2 overflow-y-auto p-4 text-muted"
          >
            {notice || none}
          </div>
        )}
      </div>
    </>
  )
}
