/*
 * Lets the user put together a scorecard statement in a dialog and take it to the SQL editor, the
 * saved queries or the scorecard. The choices are layered: guesses from the catalog, then the
 * stored choices, then the edits of this session. They feed the form of the chosen template and
 * the preview, which is worked out anew when they change. All three ways out use that same
 * preview, so what leaves is the statement on display, along with the state to reopen the builder
 * with.
 */
import { BookmarkPlus, CalendarRange, CodeXml, GitMerge, Layers, Sparkles, Target } from 'lucide-react'
import { useMemo, useState } from 'react'
import { useInsightScope } from '@/frontend/insights/insightScope'
import { reportFailure } from '@/frontend/shell/toasts'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { Field } from '@/frontend/ui/Field'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { Select } from '@/frontend/ui/overlay/Select'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { TextField } from '@/frontend/ui/TextField'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractErrorMessage } from '@/shared/errorMessage'
import { type BuilderChoices, restoreChoices, type Tables, toBuilderState } from './builderChoices'
import { applyBuilderSql, openBuilderSql, type ScorecardBuilderPayload, saveBuilderSql } from './builderExits'
import { changeChoices, guessChoices } from './guessChoices'
import { JoinForm } from './JoinForm'
import { PopForm } from './PopForm'
import { DIALECT_LABELS, PreviewPane } from './PreviewPane'
import { previewSql } from './previewSql'
import { UnionForm } from './UnionForm'
import { markUnreadDays, useUnreadDays } from './unreadDays'

const TEMPLATES = [
  { value: 'period_over_period', label: 'Period-over-Period KPIs', icon: CalendarRange },
  { value: 'multi_metric_union', label: 'Multi-Metric Union', icon: Layers },
  { value: 'category_target_join', label: 'Join with Target Table', icon: GitMerge },
] as const

/**
 * The order of the dialect select. Unlike the label record, this list isn't checked for
 * completeness, so a new dialect has to be added here by hand.
 */
const ALL_DIALECTS: SqlDialect[] = ['tsql', 'postgres', 'mysql', 'oracle', 'sqlite', 'duckdb']

/** Guesses are made once, from the first catalog that has tables. A refresh of the schema changes no choice. */
const useBuilderChoices = (
  tables: Tables,
  unreadDays: readonly CatalogColumn[],
  dialect: SqlDialect,
  initialState: unknown,
) => {
  const [guessedFrom, setGuessedFrom] = useState(tables)
  // Setting state while rendering makes React render again at once, before the children are drawn.
  // The condition is false by then, because guessedFrom has tables, so this can't loop.
  if (guessedFrom.length === 0 && tables.length > 0) setGuessedFrom(tables)
  // Keeps the value from the first render. A new initialState while the dialog is open therefore
  // doesn't alter the start under the user's edits.
  const [stored] = useState(initialState)
  // Worked out again if the unread days or the connection's dialect change, though the tables
  // guessed from stay the same. That is harmless to the edits, which are kept apart.
  const start = useMemo(
    () => restoreChoices(guessChoices(markUnreadDays(guessedFrom, unreadDays), dialect), stored),
    [guessedFrom, unreadDays, dialect, stored],
  )
  const [edits, setEdits] = useState<Partial<BuilderChoices>>({})
  // The merge is shallow: once pop has been edited, the whole pop of the edits counts, and a later
  // change to the start no longer shows in it. Templates that weren't edited still follow the
  // start.
  const choices = { ...start, ...edits }
  const change = (patch: Partial<BuilderChoices>) =>
    setEdits((earlier) => ({ ...earlier, ...changeChoices(choices, patch, tables) }))
  return { choices, change }
}

interface ScorecardQueryBuilderModalProps {
  /** The builder's last choices, as they were stored. */
  initialState: unknown
  onClose: () => void
}

/** Writes a scorecard's statement from tables and columns that are picked. */
export const ScorecardQueryBuilderModal = ({ initialState, onClose }: ScorecardQueryBuilderModalProps) => {
  const insightScope = useInsightScope()
  const { dialect: connectionDialect } = insightScope
  const unreadDays = useUnreadDays(insightScope)
  // For the forms and the preview. useBuilderChoices gets the plain tables, because it marks the
  // ones that it guesses from itself.
  const tables = useMemo(() => markUnreadDays(insightScope.tables, unreadDays), [insightScope, unreadDays])
  // Undefined means "as the connection", so without a pick the dialect follows a change of
  // connection. The reset in the preview goes back to this.
  const [pickedDialect, setPickedDialect] = useState<SqlDialect>()
  const [isSaving, setIsSaving] = useState(false)
  const [actionError, setActionError] = useState<string | null>(null)
  const { choices, change } = useBuilderChoices(
    insightScope.tables,
    unreadDays,
    connectionDialect,
    initialState,
  )
  const { templateKind, pop, union, join } = choices
  const dialect = pickedDialect ?? connectionDialect
  // The forms guess with the connection's dialect even if another one is previewed, since the
  // column types in the catalog come from the connection.
  const scope = { tables, dialect: connectionDialect }
  // Lists the four parts because choices is a new object on each render and would defeat the memo.
  // Typing a query name leaves all four alone, so the statement isn't written again.
  const sqlPreviewResult = useMemo(
    () => previewSql({ templateKind, pop, union, join }, tables, dialect),
    [templateKind, pop, union, join, tables, dialect],
  )

  // Makes the props that a footer button needs to leave with the statement. While there is no
  // valid statement or a save is running, the button is disabled.
  const exit = (leave: (payload: ScorecardBuilderPayload) => unknown) => ({
    disabled: !sqlPreviewResult.ok || isSaving,
    onClick: () => {
      const builderState = toBuilderState(choices)
      // The check also narrows the type, as sql exists only on a result that is ok. The title
      // comes from the builder state, where a blank name has already been replaced.
      if (sqlPreviewResult.ok)
        leave({ sql: sqlPreviewResult.sql, title: builderState.params.title, builderState })
    },
  })
  const handleSaveToSavedQueries = async (payload: ScorecardBuilderPayload) => {
    // Clears the message of an earlier try, so that it doesn't stand beside the new one.
    setActionError(null)
    setIsSaving(true)
    try {
      await saveBuilderSql(payload)
      // Closes only after the save has succeeded. On a failure the dialog stays open with all
      // choices, and the message appears below the preview.
      onClose()
    } catch (error) {
      setActionError(extractErrorMessage(error) || 'Failed to save query.')
    }
    // Reached after success and failure alike, because the catch doesn't throw again. After a
    // failure this enables the buttons for another try.
    setIsSaving(false)
  }
  const handleOpenInSqlEditor = (payload: ScorecardBuilderPayload) => {
    onClose()
    openBuilderSql(payload)
  }
  const handleUseInScorecard = (payload: ScorecardBuilderPayload) => {
    // The dialog is gone before the query has run, so a failure can't be shown in the preview pane
    // and is reported through the toasts module instead.
    onClose()
    applyBuilderSql(payload).catch((error) => reportFailure(error, 'Failed to run Scorecard query.'))
  }

  return (
    <Dialog
      flush
      size="panes"
      icon={Sparkles}
      title="Build Scorecard SQL Query"
      description="Pick tables & periods visually — generates clean, dialect-safe SQL with canonical Scorecard columns."
      closeLabel="Close Scorecard SQL Query Builder"
      onClose={onClose}
      aside={
        <Field inline label="Dialect:">
          <Select
            className="w-52"
            options={ALL_DIALECTS.map((value) => ({
              value,
              label: `${DIALECT_LABELS[value]}${value === connectionDialect ? ' (Active)' : ''}`,
            }))}
            value={dialect}
            onChange={setPickedDialect}
          />
        </Field>
      }
      pinned={
        <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-2">
          <SegmentedControl
            aria-label="Template"
            options={TEMPLATES}
            value={templateKind}
            onChange={(kind) => change({ templateKind: kind })}
          />
          <Field inline label="Query Name">
            <TextField
              data-autofocus
              className="w-62"
              placeholder="Scorecard KPIs"
              value={choices.title}
              onChange={(title) => change({ title })}
            />
          </Field>
        </div>
      }
      footer={
        <>
          <Button icon={CodeXml} className="mr-auto" {...exit(handleOpenInSqlEditor)}>
            Open in SQL Editor ↗
          </Button>
          <Button
            icon={BookmarkPlus}
            busy={isSaving}
            {...exit(handleSaveToSavedQueries)}
            disabled={!sqlPreviewResult.ok}
          >
            Save to Saved Queries
          </Button>
          <Button variant="primary" icon={Target} {...exit(handleUseInScorecard)}>
            Use in Scorecard
          </Button>
        </>
      }
    >
      <div className="grid h-full grid-rows-2 divide-line max-[900px]:divide-y min-[900px]:grid-cols-[minmax(0,11fr)_minmax(0,10fr)] min-[900px]:grid-rows-1 min-[900px]:divide-x">
        <div className="flex flex-col gap-5 overflow-y-auto px-5 py-4">
          {tables.length === 0 ? (
            <Callout kind="warning" title="No tables or views loaded">
              <p>
                Connect to a database or refresh your schema catalog so tables and columns appear in the
                pickers.
              </p>
            </Callout>
          ) : templateKind === 'period_over_period' ? (
            <PopForm {...scope} choices={pop} onChange={(next) => change({ pop: next })} />
          ) : templateKind === 'multi_metric_union' ? (
            <UnionForm {...scope} choices={union} onChange={(next) => change({ union: next })} />
          ) : (
            <JoinForm {...scope} choices={join} onChange={(next) => change({ join: next })} />
          )}
        </div>
        <PreviewPane
          preview={sqlPreviewResult}
          dialect={dialect}
          connectionDialect={connectionDialect}
          onResetDialect={() => setPickedDialect(undefined)}
          actionError={actionError}
        />
      </div>
    </Dialog>
  )
}
