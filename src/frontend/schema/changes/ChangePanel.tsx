/*
 * Lays out the common frame of a schema change: a header with the dialect badge, the caller's
 * fields, notices, a preview of the SQL, consent where it is needed, and the buttons. It holds no
 * state of its own; the change object made by the calling panel supplies the statement, the flags
 * and the apply and cancel actions. Errors come separately, so the caller decides when they show,
 * and warnings wait until there are none.
 */
import { Check, CodeXml, Plus, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { CopyButton } from '@/frontend/common/CopyButton'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { SqlListing } from '@/frontend/schema/SqlListing'
import { useInspectedSource } from '@/frontend/schema/useInspectedSource'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { DIALECT_DISPLAY_LABELS } from '@/shared/data/sqlDialect'
import { Notices, Refusal } from './Notices'
import { ProductionConsent } from './ProductionConsent'
import type { SchemaChange } from './useSchemaChange'

/**
 * The entries after the spread override the shared display labels, so these three dialects get
 * their text from here and the others keep the shared one.
 */
const DIALECT_BADGE_LABELS = { ...DIALECT_DISPLAY_LABELS, tsql: 'T-SQL', mysql: 'MySQL', duckdb: 'DuckDB' }

/**
 * The notices carry this id only while there are errors, so a field should point to it only then.
 */
export const ERRORS_ID = 'schema-change-errors'

interface ChangePanelProps {
  title: string
  closeLabel: string
  /**
   * Comes from useSchemaChange in the calling panel; its form ref is attached to the section
   * below.
   */
  change: SchemaChange
  /** The errors of the fields, whose controls refer to them by `ERRORS_ID`. */
  errors: readonly string[]
  /** Shown in the place of the statement until there is one. */
  placeholder: string
  /** How a message names the statement. */
  statement: string
  /**
   * Title of the editor tab that takes over the statement.
   */
  sqlTabTitle: string
  /** The main button, at rest and at work. */
  action: string
  progress: string
  children: ReactNode
}

/** Prepares one change of a table: the fields, and below them the very statement that will run. */
export const ChangePanel = ({
  title,
  closeLabel,
  change,
  errors,
  placeholder,
  statement,
  sqlTabTitle,
  action,
  progress,
  children,
}: ChangePanelProps) => {
  // The main button stays enabled while submitting even if isReady is false, so it shows as busy
  // with its progress text instead of as disabled.
  const { form, sql, warnings, serverError, isReady, submitting, isCancelling, apply, cancel } = change
  const { dialect } = useInspectedSource()
  // Without this capability the button to the editor is not rendered at all, while copying stays
  // possible.
  const hasSqlEditor = useRoleStore((state) => state.capabilities.showSqlEditor)
  const createSqlTab = useWorkbenchStore((state) => state.createSqlTab)
  /** The statement lives on there. */
  const openInEditor = () => {
    // The panel's change is cancelled first. As sql is a constant of this render, its text is
    // still at hand for the new tab afterwards.
    cancel()
    createSqlTab(sqlTabTitle, sql)
  }
  // The placeholder appears only in the listing: the copy and editor buttons take sql itself and
  // are disabled while it is empty.
  return (
    <section
      ref={form}
      aria-label={title}
      className="@container shrink-0 scroll-my-3 rounded-xl border border-accent/45 shadow-card"
    >
      <header className="flex h-10 items-center gap-2 border-line border-b pr-2 pl-3.5">
        <span className="text-accent">
          <Plus />
        </span>
        <h3 className="min-w-0 font-semibold">
          <Truncate>{title}</Truncate>
        </h3>
        <Tag tone="sky">{DIALECT_BADGE_LABELS[dialect]}</Tag>
        <IconButton icon={X} label={closeLabel} size="small" className="ml-auto" onClick={cancel} />
      </header>
      <div className="grid gap-3 p-3.5">
        {children}
        <Notices id={ERRORS_ID} kind="error" texts={errors} />
        {errors.length === 0 && <Notices kind="warning" texts={warnings} />}
        <div className="overflow-hidden rounded-lg border border-line bg-subtle">
          <div className="flex h-8 items-center justify-between border-line border-b pr-1 pl-3">
            <span className="font-semibold text-2xs text-secondary uppercase tracking-[0.04em]">
              Live Dialect SQL Preview
            </span>
            <CopyButton size="small" disabled={!sql} text={sql} label="Copy SQL" what={`${statement} SQL`} />
          </div>
          <SqlListing label="SQL preview" sql={sql || placeholder} className="max-h-36 px-3 py-2" />
        </div>
        {change.needsConfirmation && (
          <div className="rounded-lg border border-rose-fg/25 bg-rose px-3 py-2">
            <ProductionConsent change={change}>I confirm executing this DDL on Production</ProductionConsent>
          </div>
        )}
        {serverError && <Refusal text={serverError} />}
        <footer className="flex flex-wrap items-center gap-1.5">
          {hasSqlEditor && (
            <Button icon={CodeXml} disabled={!sql} onClick={openInEditor}>
              Open in SQL Editor
            </Button>
          )}
          <div className="ml-auto flex gap-1.5">
            <Button busy={isCancelling} onClick={cancel}>
              Cancel
            </Button>
            <Button
              variant="primary"
              icon={Check}
              busy={submitting}
              disabled={!isReady && !submitting}
              onClick={() => void apply()}
            >
              {submitting ? progress : action}
            </Button>
          </div>
        </footer>
      </div>
    </section>
  )
}
