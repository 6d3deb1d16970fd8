/*
 * Shows which source the worksheet's rows were copied from, and offers to lock the source cells or
 * fetch the rows again. Everything shown is read from the scene, and the two buttons only call
 * actions with the worksheet's id, so the pill keeps no state of its own. A refresh reports its
 * result as a toast. Without a source, a plain notice takes the place of the pill and there is
 * nothing to lock or refresh.
 */
import { Database, Lock, LockOpen, RefreshCw, ShieldCheck } from 'lucide-react'
import { showToast } from '@/frontend/shell/toasts'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { findSourceSheet, refreshSourceData } from '@/frontend/worksheets/actions/refreshSourceData'
import { toggleSourceLock } from '@/frontend/worksheets/actions/sourceLock'
import { keepFocus, useScene, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { describeRefresh } from './describeRefresh'

/**
 * The right padding is left to each use: the notice ends in text and takes a wide one, while the
 * full pill ends in buttons and takes a single pixel.
 */
const pill =
  'flex h-7 items-center gap-1.5 rounded-full border border-line bg-subtle pl-2.5 text-secondary text-sm'

/**
 * Three ways out: a failure shows its own message as an error, a refresh is put into words by
 * describeRefresh, and any other outcome ends without a toast. The tone comes from describeRefresh
 * as well, since a refresh that went through may still have left something behind.
 */
const refresh = async (id: string): Promise<void> => {
  const outcome = await refreshSourceData(id)
  if (outcome.kind === 'failed') showToast(outcome.message, 'error')
  if (outcome.kind !== 'refreshed') return
  const { text, tone } = describeRefresh(outcome)
  showToast(text, tone)
}

/** Where the data has come from, with its lock and its refresh. */
export const SourcePill = () => {
  const { id } = useWorksheet()
  // The source sheet needn't be the sheet on view. That is why isOnSheet asks the current sheet
  // for a binding of its own: with one the label says "Snapshot", without one "Linked".
  const source = useScene((scene) => findSourceSheet(scene)?.sourceBinding)
  const isOnSheet = useScene(({ sheet }) => sheet.sourceBinding !== undefined)
  const isLocked = useScene(({ session }) => session.sourceLocked)
  // Read from the session and not tracked around the click, so the button is busy for as long as
  // the session holds a refresh, whichever component started it.
  const isRefreshing = useScene(({ session }) => session.refreshing !== null)
  // This return has to stay below the hooks: a source can appear or go between renders, and React
  // needs the same hooks in the same order each time.
  if (!source) {
    return (
      <span className={cx(pill, 'min-w-9 pr-3')}>
        <ShieldCheck className="text-mint-fg" />
        <Truncate>Local sandbox · Read-only from DB</Truncate>
      </span>
    )
  }
  // A missing total counts as 0, so no "of" part is shown for it. With 1,000 rows read, a total of
  // 1,001 adds nothing either, while 5,000 gives "Only 1,000 of 5,000 rows".
  const { connectionName, sourceLabel, rowCount, truncated, totalAvailableRows = 0 } = source
  // If the source's rows weren't counted, the total is only known to be more than those read.
  const ofTotal = totalAvailableRows > rowCount + 1 ? ` of ${totalAvailableRows.toLocaleString()}` : ''
  // Goes into the label of a complete snapshot, but into the tag's tooltip of a truncated one,
  // where the amber tag already gives the count.
  const rows = `${rowCount.toLocaleString()} rows`
  return (
    <span className={cx(pill, 'pr-px', truncated ? 'min-w-37' : 'min-w-23')}>
      <Database className="text-accent" />
      <Tooltip
        side="bottom"
        text={`Local snapshot pulled from ${connectionName} (${sourceLabel}). Editing cells or adding formulas NEVER modifies your live database.`}
      >
        <span className="min-w-0 flex-1 truncate">
          {isOnSheet ? 'Snapshot' : 'Linked'}: <b className="font-semibold text-strong">{sourceLabel}</b>
          {!truncated && ` · ${rows}`} · Read-only DB copy
        </span>
      </Tooltip>
      {truncated && (
        <Tooltip
          side="bottom"
          text={`The source holds more rows than the snapshot. Totals and formulas cover only these ${rows}.`}
        >
          <span className="min-w-0 leading-none">
            <Tag tone="amber" writing="words">
              Only {rowCount.toLocaleString()}
              {ofTotal} rows
            </Tag>
          </span>
        </Tooltip>
      )}
      <span className="flex shrink-0 items-center">
        <IconButton
          icon={isLocked ? Lock : LockOpen}
          label="Lock source cells"
          tooltip={
            isLocked
              ? 'Source cells locked — click to allow local edits'
              : 'Source cells editable locally — click to lock against accidental edits'
          }
          size="round"
          pressed={isLocked}
          onMouseDown={keepFocus}
          onClick={() => toggleSourceLock(id)}
        />
        <Tooltip text="Re-fetch fresh read-only rows from database (preserves modeled columns & Totals row)">
          <Button
            variant="quiet"
            size="small"
            pill
            icon={RefreshCw}
            iconWhen="medium"
            busy={isRefreshing}
            onMouseDown={keepFocus}
            onClick={() => void refresh(id)}
          >
            Refresh
          </Button>
        </Tooltip>
      </span>
    </span>
  )
}
