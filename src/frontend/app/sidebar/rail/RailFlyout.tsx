/*
 * Renders what a flyout holds: a title with a count, an optional filter, the rows and a footer.
 * Role capabilities, recent use and the active insight come from stores, are merged with the
 * rail's context and go to buildFlyout, which returns rows and actions as plain data. Typing
 * changes just the local filter, which filterRows applies to the rows already built. Actions pass
 * through leavingFor, so choosing one also closes the flyout.
 */
import { ArrowRight, LayoutGrid, PanelLeftOpen, Plus, Search } from 'lucide-react'
import { useMemo, useState } from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { VisualBadge } from '@/frontend/insights/VisualBadge'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tag } from '@/frontend/ui/Tag'
import { TextField } from '@/frontend/ui/TextField'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { formatCount } from '@/shared/counts'
import { buildFlyout, filterRows, type RailFlyoutRow } from './flyoutContents'
import type { RailCategory, RailContext } from './railItems'

/**
 * The field appears above this count, not at it: eight rows have no filter, nine do.
 */
const FILTER_THRESHOLD = 8

const rowLook =
  'relative flex h-7 w-full min-w-0 items-center gap-2 rounded-md px-2 text-left transition-colors'

/**
 * The badge is told apart by its shape: one with a visualType is drawn by VisualBadge, another as
 * a Tag with its label. An active row takes the accent colour for its icon in place of iconColor.
 */
const Row = ({
  label,
  icon: Icon,
  iconColor = 'text-muted',
  dotColor,
  badge,
  active,
  onSelect,
}: Omit<RailFlyoutRow, 'key'>) => (
  <button
    type="button"
    role="menuitem"
    aria-current={active}
    onClick={onSelect}
    className={cx(rowLook, active ? 'bg-pick font-semibold accent-bar' : 'hover:bg-hover')}
  >
    {Icon && <Icon className={active ? 'text-accent' : iconColor} />}
    {dotColor && <span className="mx-0.75 size-2 shrink-0 rounded-full" style={{ background: dotColor }} />}
    <TruncateMiddle className="flex-1">{label}</TruncateMiddle>
    {badge &&
      ('visualType' in badge ? (
        <VisualBadge visualType={badge.visualType} />
      ) : (
        <Tag tone={badge.tone}>{badge.label}</Tag>
      ))}
  </button>
)

interface RailFlyoutProps {
  category: RailCategory | 'connections'
  title: string
  /**
   * Shown in the title as given; it isn't derived from the rows, which may be just the top items.
   */
  count: number
  context: RailContext
  onDismiss: () => void
}

/** The top items of a category, with the ways to the rest. */
export const RailFlyout = ({ category, title, count, context, onDismiss }: RailFlyoutProps) => {
  const capabilities = useRoleStore((state) => state.capabilities)
  const mruByConnection = useLibraryStore((state) => state.mruByConnection)
  const activeInsightId = useInsightsStore((state) => state.activeInsightId)
  // Rebuilt when the context or a store value changes identity, so a caller that passes a fresh
  // context object at each render gets no reuse.
  const { rows, emptyText, emptyCta, headerActions, libraryFooter, onOpenInSidebar } = useMemo(
    () => buildFlyout(category, title, { ...context, capabilities, mruByConnection, activeInsightId }),
    [category, title, context, capabilities, mruByConnection, activeInsightId],
  )
  const [filter, setFilter] = useState('')
  // Blank text matches every row, so an unused filter shows the whole list.
  const shown = filterRows(rows, filter)
  // Connections have no library footer, so they fall back to the sidebar link; where there is a
  // library footer, the sidebar gets its own icon button beside it.
  const footer = libraryFooter ?? { label: 'Open in sidebar', run: onOpenInSidebar }
  // Gives back a handler and runs nothing while rendering. The flyout is dismissed before the
  // action runs, so whatever the action opens comes after the dismissal.
  const leavingFor = (act: () => void) => () => {
    onDismiss()
    act()
  }
  return (
    <>
      <div className="flex h-9 items-center pr-1.5 pl-3">
        <h2 className="flex-1 font-semibold">
          {title} <span className="font-normal text-muted tabular-nums">({formatCount(count)})</span>
        </h2>
        {headerActions?.map(({ label, icon, run }) => (
          <IconButton key={label} icon={icon} label={label} size="small" onClick={leavingFor(run)} />
        ))}
      </div>
      {rows.length > FILTER_THRESHOLD && (
        <TextField
          aria-label={`Filter ${title}`}
          placeholder={`Filter ${title}…`}
          icon={Search}
          value={filter}
          onChange={setFilter}
          className="mx-2 mb-1.5"
        />
      )}
      <div role="menu" aria-label={title}>
        <div className="max-h-[min(320px,100vh-180px)] overflow-y-auto px-1 pb-1">
          {shown.map(({ key, onSelect, ...row }) => (
            <Row key={key} {...row} onSelect={leavingFor(onSelect)} />
          ))}
          {shown.length === 0 && (
            <div className="grid justify-items-center gap-2 px-3 pt-2 pb-3 text-center text-muted wrap-anywhere">
              {rows.length > 0 ? `No matches for “${filter}”` : emptyText}
              {rows.length === 0 && emptyCta && (
                <Button
                  role="menuitem"
                  size="small"
                  variant="soft"
                  icon={Plus}
                  onClick={leavingFor(emptyCta.run)}
                >
                  {emptyCta.label}
                </Button>
              )}
            </div>
          )}
        </div>
        <div className="flex gap-0.5 border-line border-t p-1 dark:border-hairline">
          <button
            type="button"
            role="menuitem"
            onClick={leavingFor(footer.run)}
            className={cx(rowLook, 'font-medium text-accent text-sm hover:bg-hover')}
          >
            {libraryFooter && <LayoutGrid />}
            <Truncate className="flex-1">{footer.label}</Truncate>
            <ArrowRight />
          </button>
          {libraryFooter && (
            <IconButton
              role="menuitem"
              icon={PanelLeftOpen}
              label="Expand sidebar"
              onClick={leavingFor(onOpenInSidebar)}
            />
          )}
        </div>
      </div>
    </>
  )
}
