/*
 * Shows the statement that the current choices give, or what is still missing for one. It holds no
 * state and writes no SQL itself: the modal passes in the result, and its ok flag decides between
 * the highlighted text and the message, and whether copying is possible. A warning with a reset
 * button appears while the previewed dialect differs from that of the connection.
 */
import { Check, TriangleAlert } from 'lucide-react'
import { CopyButton } from '@/frontend/common/CopyButton'
import { SqlText } from '@/frontend/common/sql/SqlText'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { Tag } from '@/frontend/ui/Tag'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { SqlPreview } from './previewSql'

/**
 * Typed as a full record, so a dialect added to SqlDialect fails the type check until it has a
 * label. The modal's dialect list uses the same labels.
 */
export const DIALECT_LABELS: Record<SqlDialect, string> = {
  tsql: 'SQL Server (T-SQL)',
  postgres: 'PostgreSQL',
  mysql: 'MySQL',
  oracle: 'Oracle',
  sqlite: 'SQLite',
  duckdb: 'DuckDB',
}

interface PreviewPaneProps {
  /**
   * Either ok with the sql, or not ok with an error to show. Check ok before reading either.
   */
  preview: SqlPreview
  dialect: SqlDialect
  /**
   * Serves the comparison and the warning alone. The tag and the highlighting follow dialect, the
   * one that the statement is written in.
   */
  connectionDialect: SqlDialect
  /**
   * Has to bring dialect back to connectionDialect, as the warning goes away only when the two are
   * equal.
   */
  onResetDialect: () => void
  /** Why the statement wasn't saved. */
  actionError: string | null
}

export const PreviewPane = ({
  preview,
  dialect,
  connectionDialect,
  onResetDialect,
  actionError,
}: PreviewPaneProps) => (
  <section
    aria-label="Live SQL Preview"
    className="flex min-h-0 min-w-0 flex-col gap-2.5 px-5 py-4 text-sm/5"
  >
    <header className="flex items-center gap-2">
      <h3 className="font-semibold text-base text-strong">Live SQL Preview</h3>
      <Tag tone="sky">{DIALECT_LABELS[dialect]}</Tag>
      <span className="flex-1" />
      <CopyButton
        size="small"
        label="Copy SQL"
        what="SQL"
        text={preview.ok ? preview.sql : ''}
        disabled={!preview.ok}
      />
    </header>
    {dialect !== connectionDialect && (
      <Callout
        kind="warning"
        action={
          <Button size="small" onClick={onResetDialect}>
            Reset
          </Button>
        }
      >
        Previewing <b className="font-semibold">{DIALECT_LABELS[dialect]}</b> syntax (active connection is{' '}
        {DIALECT_LABELS[connectionDialect]}).
      </Callout>
    )}
    <section
      // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be within reach of the keyboard
      tabIndex={0}
      aria-label="Statement"
      className="min-h-0 flex-1 overflow-auto rounded-xl border border-line bg-subtle"
    >
      {preview.ok ? (
        <pre className="w-fit select-text p-3 font-mono text-xs leading-4.5">
          <SqlText sql={preview.sql} dialect={dialect} />
        </pre>
      ) : (
        <EmptyState icon={TriangleAlert} title="Complete the pickers on the left">
          <span role="status" className="text-amber-fg">
            {preview.error}
          </span>
        </EmptyState>
      )}
    </section>
    <p className="flex items-center gap-1.5 rounded-lg bg-mint px-2 py-1.5 text-mint-fg text-xs">
      <Check className="size-3.5" />
      <span>
        <b className="font-semibold">Auto-binds:</b> MetricName · Perspective · ActualValue · TargetValue ·
        PriorValue
      </span>
    </p>
    {actionError && <Callout kind="error">{actionError}</Callout>}
  </section>
)
