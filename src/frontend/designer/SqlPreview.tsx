import { Code } from 'lucide-react'
import { memo } from 'react'
import { CopyButton } from '@/frontend/common/CopyButton'
import { SqlText } from '@/frontend/common/sql/SqlText'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { ToolbarSpacer } from '@/frontend/ui/Toolbar'
import { useSize } from '@/frontend/ui/useSize'
import { PaneHeading, StatusPill } from './PaneHeading'
import { openInSqlEditor, useHasSql, useIsPaused } from './visualQuery'

const PLACEHOLDER = '-- Drag tables onto the canvas or click + Add Table to generate SQL in real time.'

const LINE_HEIGHT = 18
const CHARACTER_WIDTH = 7.25
const PADDING = { x: 28, y: 12 }

/** The pane is wide and low: a statement that shows whole in two or three columns is set in them. */
const countColumns = (sql: string, width: number, height: number): number => {
  const lines = sql.split('\n')
  const needed = Math.ceil(lines.length / Math.floor((height - PADDING.y) / LINE_HEIGHT))
  const fits = lines.every(({ length }) => length * CHARACTER_WIDTH <= width / needed - PADDING.x)
  return needed > 1 && needed <= 3 && fits ? needed : 1
}

const Listing = () => {
  const sql = useWorkbenchStore((state) => state.wizardSql) || PLACEHOLDER
  const dialect = useWorkbenchStore((state) => state.wizardIr.dialect)
  const { ref, width, height } = useSize()
  const columnCount = countColumns(sql, width, height)
  return (
    <div ref={ref} className="-outline-offset-2 min-h-0 flex-1 overflow-y-auto contain-size">
      <pre
        className="wrap-anywhere select-text gap-7 whitespace-pre-wrap px-3.5 py-1.5 font-mono text-sm leading-4.5 [column-rule:1px_solid_var(--border-subtle)] [font-variant-ligatures:none] [orphans:1] [widows:1]"
        style={{ columnCount }}
      >
        <SqlText sql={sql} dialect={dialect} />
      </pre>
    </div>
  )
}

export const SqlPreview = memo(() => {
  const sql = useWorkbenchStore((state) => state.wizardSql)
  const hasEditor = useRoleStore((state) => state.capabilities.showSqlEditor)
  const hasSql = useHasSql()
  const isPaused = useIsPaused()
  return (
    <section aria-label="Live SQL Preview" className="flex min-h-24 flex-2 flex-col border-line border-t">
      <PaneHeading title="Live SQL Preview">
        <StatusPill tone={isPaused ? 'amber' : 'mint'}>
          ● Visual Sync: {isPaused ? 'Paused' : 'Active'}
        </StatusPill>
        <ToolbarSpacer />
        {hasEditor && (
          <Button size="small" icon={Code} disabled={!hasSql} onClick={openInSqlEditor}>
            Open in SQL Editor
          </Button>
        )}
        <CopyButton size="small" label="Copy SQL" what="SQL" text={sql} disabled={!hasSql} />
      </PaneHeading>
      <Listing />
    </section>
  )
})
