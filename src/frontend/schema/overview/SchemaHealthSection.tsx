/*
 * Lists the schema findings as rows that unfold into chips, one for each table concerned. The
 * findings come ready-made in `stats`; the only state kept here is which row is open and how many
 * chips it has drawn. One row at most is open at a time, and a click on a chip selects its table
 * in the workbench store.
 */
import { ChevronRight, CircleCheck, ShieldCheck } from 'lucide-react'
import { useState } from 'react'
import { setFirstTab } from '@/frontend/schema/table/inspectorTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { roving } from '@/frontend/ui/roving'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { countOf } from '@/shared/counts'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { DatabaseOverviewStats } from './computeDatabaseOverviewStats'
import type { SchemaHealthFinding } from './findHealthFindings'
import { FigurePill, OverviewList, OverviewSection } from './OverviewSection'

/** A finding may list thousands of tables: more are drawn as the end of those that are there comes near. */
const CHIPS_AT_ONCE = 300

/**
 * The handlers are spread on the chips' container, and the chips mark themselves with
 * `data-roving`.
 */
const arrowRoving = roving('horizontal')

interface TableChipsProps {
  finding: SchemaHealthFinding
  promoteFixCta: boolean
}

/**
 * Mounted only while its finding is open, so closing and reopening it starts again from the first
 * 300 chips.
 */
const TableChips = ({ finding: { id, tables }, promoteFixCta }: TableChipsProps) => {
  // The tab is chosen before the table is selected, so the choice is already in place when the
  // selection takes effect. Other findings leave the tab alone.
  const inspect = (table: CatalogTable) => {
    // Opens the tab where the user can fix this.
    if (id === 'unindexed_fk') setFirstTab('indexes')
    useWorkbenchStore.getState().selectTable(table, false)
  }
  // Counts the chips to draw, not those there are. With 700 tables it goes 300, 600, 700 as the
  // user scrolls.
  const [drawn, setDrawn] = useState(CHIPS_AT_ONCE)
  return (
    <div
      className="flex max-h-56 flex-wrap gap-1.5 overflow-y-auto border-line border-t bg-subtle px-3.5 py-2.5"
      onScroll={({ currentTarget: { scrollTop, scrollHeight, clientHeight } }) => {
        // True once less than two view heights remain below the visible part. With a view of 224
        // px and 2000 px of content, that is from a `scrollTop` above 1328. A short list may lower
        // `drawn` to its own length, say 40; the `Math.max` in the slice keeps 300 as the floor,
        // so tables that join the finding later still show.
        if (scrollHeight - scrollTop < 3 * clientHeight)
          setDrawn(Math.min(drawn + CHIPS_AT_ONCE, tables.length))
      }}
      {...arrowRoving}
    >
      {tables.slice(0, Math.max(drawn, CHIPS_AT_ONCE)).map((table) => (
        <button
          key={table.fullName}
          type="button"
          data-roving="0"
          onClick={() => inspect(table)}
          className="flex h-6 max-w-full items-center gap-2 rounded-md border border-hairline bg-surface px-2 transition-colors hover:bg-surface-hover"
        >
          <TruncateMiddle className="font-mono text-xs">{table.fullName}</TruncateMiddle>
          {promoteFixCta && (
            <span className="shrink-0 font-medium text-2xs text-amber-fg">Inspect & Fix</span>
          )}
        </button>
      ))}
    </div>
  )
}

interface SchemaHealthSectionProps {
  stats: DatabaseOverviewStats
  /** The first finding stands open, and its tables invite a fix. */
  promoteFixCta?: boolean
}

export const SchemaHealthSection = ({ stats, promoteFixCta = false }: SchemaHealthSectionProps) => {
  // Findings without tables have been dropped and the graver ones put first, so `findings[0]` is
  // both worth opening and sure to have chips.
  const { healthFindings: findings, tableCount } = stats
  // Undefined means that the user has not clicked yet, and `'__none__'` that they closed the open
  // row. The two must differ, or closing the first finding under `promoteFixCta` would open it
  // again at once.
  const [expandedFindingId, setExpandedFindingId] = useState<SchemaHealthFinding['id'] | '__none__'>()
  // `'__none__'` gets past the `??` and equals no finding's id, so no row is open.
  const openId = expandedFindingId ?? (promoteFixCta ? findings[0]?.id : undefined)
  return (
    <OverviewSection
      icon={ShieldCheck}
      title="Schema Health"
      note={findings.length > 0 ? countOf(findings.length, 'advisory', 'advisories') : 'All checks passing'}
    >
      <OverviewList
        empty={
          <p className="flex items-center gap-2 font-medium text-mint-fg">
            <CircleCheck className="size-4" />
            All {countOf(tableCount, 'table passes', 'tables pass')} basic schema checks.
          </p>
        }
      >
        {findings.map((finding) => {
          const { id, label, severity, tables } = finding
          return (
            <li key={id}>
              <button
                type="button"
                aria-expanded={id === openId}
                onClick={() => setExpandedFindingId(id === openId ? '__none__' : id)}
                className="group flex h-10 w-full items-center gap-2.5 px-3.5 text-left transition-colors -outline-offset-2 hover:bg-hover"
              >
                <span className={cx('size-2 rounded-full', severity === 'amber' ? 'bg-warm' : 'bg-muted')} />
                <Truncate className="flex-1 font-medium">{label}</Truncate>
                <FigurePill tone={severity === 'amber' ? 'amber' : 'neutral'}>{tables.length}</FigurePill>
                <ChevronRight className="text-muted transition-transform group-aria-expanded:rotate-90" />
              </button>
              {id === openId && <TableChips finding={finding} promoteFixCta={promoteFixCta} />}
            </li>
          )
        })}
      </OverviewList>
    </OverviewSection>
  )
}
