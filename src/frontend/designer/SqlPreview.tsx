/*
 * Shows the SQL that the store holds for the visual query, with its sync state and buttons to copy
 * it or open it in the editor. The component keeps no state and edits nothing itself: store
 * selectors and the shared hooks feed the text, the pill and the buttons.
 */
import { Code } from 'lucide-react'
import { memo } from 'react'
import { CopyButton } from '@/frontend/common/CopyButton'
import { SqlText } from '@/frontend/common/sql/SqlText'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { ToolbarSpacer } from '@/frontend/ui/Toolbar'
import { PaneHeading, StatusPill } from './PaneHeading'
import { openInSqlEditor, useHasSql, useIsPaused } from './visualQuery'

/**
 * Stands in when the SQL is an empty string. Being an SQL comment, it goes through `SqlText` like
 * any statement, while the copy button gets `sql` itself and so never copies this text.
 */
const PLACEHOLDER = '-- Drag tables onto the canvas or click + Add Table to generate SQL in real time.'

export const SqlPreview = memo(() => {
  const sql = useWorkbenchStore((state) => state.wizardSql)
  const dialect = useWorkbenchStore((state) => state.wizardIr.dialect)
  const reason = useWorkbenchStore((state) => state.wizardIr.syncPausedReason)
  // A role without this capability gets no editor button at all; a lack of SQL merely disables the
  // button.
  const hasEditor = useRoleStore((state) => state.capabilities.showSqlEditor)
  const hasSql = useHasSql()
  const isPaused = useIsPaused()
  return (
    <section
      aria-label="Live SQL Preview"
      className="@container flex min-h-24 flex-2 flex-col border-line border-t"
    >
      <PaneHeading title="Live SQL Preview">
        <StatusPill tone={isPaused ? 'amber' : 'mint'} title={isPaused ? reason : undefined}>
          ● Visual Sync: {isPaused ? 'Paused' : 'Active'}
        </StatusPill>
        <ToolbarSpacer />
        {hasEditor && (
          <Button size="small" icon={Code} iconWhen="cramped" disabled={!hasSql} onClick={openInSqlEditor}>
            Open in SQL Editor
          </Button>
        )}
        <CopyButton size="small" label="Copy SQL" what="SQL" text={sql} disabled={!hasSql} />
      </PaneHeading>
      <div className="relative min-h-0 flex-1">
        <pre
          // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be within reach of the keyboard
          tabIndex={0}
          className="-outline-offset-2 wrap-anywhere absolute inset-0 select-text overflow-y-auto whitespace-pre-wrap px-3.5 py-1.5 font-mono text-sm leading-4.5 contain-strict"
        >
          <SqlText sql={sql || PLACEHOLDER} dialect={dialect} />
        </pre>
      </div>
    </section>
  )
})
