/*
 * Lets the user pick a connection, a table or saved query in it, an alias and a row budget, and
 * stages the result in the sandbox. The connection decides which choices are loaded, and a choice
 * suggests an alias unless the user has typed one. Submitting goes through `stage`, which asks for
 * a saved query's parameters where needed and hands the request to the federation store. Progress
 * and errors of the staging come back from that store, while the picks are local and last until
 * the dialog unmounts.
 */
import { Layers, Plus } from 'lucide-react'
import { useState } from 'react'
import { askForParameters } from '@/frontend/common/askForParameters'
import { getEngineIcon } from '@/frontend/common/engineIcons'
import { ENGINE_LABELS } from '@/frontend/common/formatTypeLabel'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { useFederationStore } from '@/frontend/federation/federationStore'
import { ReconnectButton } from '@/frontend/federation/ReconnectButton'
import { signInForSource } from '@/frontend/federation/savedSandboxes'
import { formatCompactBudget, formatOrigin } from '@/frontend/federation/sourceLabels'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { bringIntoView } from '@/frontend/ui/bringIntoView'
import { Callout } from '@/frontend/ui/Callout'
import { Field } from '@/frontend/ui/Field'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { Select } from '@/frontend/ui/overlay/Select'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { Spinner } from '@/frontend/ui/Spinner'
import { Tabs } from '@/frontend/ui/Tabs'
import { Tag } from '@/frontend/ui/Tag'
import { TextField } from '@/frontend/ui/TextField'
import { Truncate } from '@/frontend/ui/Truncate'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { formatCount } from '@/shared/counts'
import { buildUniqueAlias, findAliasError } from '@/shared/federation/aliases'
import { nameOfSource } from '@/shared/federation/federationSource'
import { FEDERATION_DEFAULTS } from '@/shared/federation/limits'
import { SourceChoiceList } from './SourceChoiceList'
import { type SourceChoice, type SourceKind, useSourceChoices } from './sourceChoices'

const { DEFAULT_ROW_BUDGET, MAX_ROW_BUDGET } = FEDERATION_DEFAULTS

/**
 * Keyed by the row count itself, so the notes follow the limits if these change. Budgets without a
 * note get an empty string below.
 */
const BUDGET_NOTES: Record<number, string> = {
  [DEFAULT_ROW_BUDGET]: ' · Default',
  [MAX_ROW_BUDGET]: ' · Max',
}
/**
 * The values are strings for the segmented control, and its `onChange` turns them back into
 * numbers. The list is written in ascending order, so a changed default has to be checked against
 * its neighbours.
 */
const ROW_BUDGET_OPTIONS = [5000, 10_000, DEFAULT_ROW_BUDGET, 100_000, MAX_ROW_BUDGET].map((rows) => ({
  value: String(rows),
  label: formatCompactBudget(rows) + (BUDGET_NOTES[rows] ?? ''),
}))

interface ConnectionFieldProps {
  connections: ConnectionProfile[]
  connection: ConnectionProfile | undefined
  disabled: boolean
  onChange: (connectionId: string) => void
}

/**
 * `disabled` and `onChange` are gathered in `select` and passed on to the Select untouched.
 * Without a connection the field shows a hint instead, as there is no id to select.
 */
const ConnectionField = ({ connections, connection, ...select }: ConnectionFieldProps) => (
  <Field label="1. Source Connection">
    {connection ? (
      <div className="flex items-center gap-1.5">
        <Select
          className="mr-1 min-w-0 flex-1"
          value={connection.id}
          options={connections.map(({ id, name, type, environment }) => ({
            value: id,
            label: `${name} (${formatOrigin(type, environment)})`,
          }))}
          {...select}
        />
        <Tag tone="sky" icon={getEngineIcon(connection.type)}>
          {ENGINE_LABELS[connection.type]}
        </Tag>
        <Tag tone={getEnvironmentStyle(connection.environment).tone}>
          {getEnvironmentStyle(connection.environment).label}
        </Tag>
      </div>
    ) : (
      <Callout kind="info">
        No saved connections found. Add a database or local file connection first.
      </Callout>
    )}
  </Field>
)

interface AddFederationSourceModalProps {
  /** The page keeps it from one opening to the next. */
  kind: SourceKind
  /**
   * Has to update the `kind` prop, since the dialog keeps no copy of its own.
   */
  onKindChange: (kind: SourceKind) => void
}

export const AddFederationSourceModal = ({ kind, onKindChange }: AddFederationSourceModalProps) => {
  const connections = useWorkbenchStore((state) => state.connections)
  const sources = useFederationStore((state) => state.sources)
  const isStaging = useFederationStore((state) => state.loadingSource)
  const error = useFederationStore((state) => state.error)
  // Read without subscribing: the preselected id matters only as the initial value of the state
  // below, and later changes to it wouldn't move the user's selection.
  const { addSource, closeAddSourceModal, preselectedConnectionId } = useFederationStore.getState()

  const [connectionId, setConnectionId] = useState(preselectedConnectionId)
  const [search, setSearch] = useState('')
  // Remembers one choice for each kind, so going to the other tab and back doesn't lose it. Only
  // the choice of the kind on show can be staged.
  const [chosenOfKind, setChosenOfKind] = useState<Partial<Record<SourceKind, SourceChoice>>>({})
  // `isTyped` marks a text as the user's own, which a later choice mustn't overwrite.
  const [alias, setAlias] = useState({ text: '', isTyped: false })
  const [rowBudget, setRowBudget] = useState<number>(DEFAULT_ROW_BUDGET)

  // An id that is null or no longer in the list falls back to the first connection, so use
  // `connection` rather than `connectionId` from here on. It is undefined only when there are no
  // connections.
  const connection = connections.find(({ id }) => id === connectionId) ?? connections[0]
  const { choices, isLoading, error: loadError, reload } = useSourceChoices(connection?.id)
  const chosen = chosenOfKind[kind]
  // Checks the trimmed text, the same that `stage` sends. An error blocks submitting in any case,
  // but the field shows it only once it holds some text, so an untouched form doesn't start out
  // red.
  const aliasError = findAliasError(alias.text.trim(), sources)

  // Choices belong to their connection, so those of both kinds are dropped, and the alias with
  // them even if it was typed. The search text and the row budget stay.
  const chooseConnection = (id: string) => {
    setConnectionId(id)
    setChosenOfKind({})
    setAlias({ text: '', isTyped: false })
  }
  // The alias keeps its text but counts as a suggestion again, so the next choice of the other
  // kind may replace it. A click on the current tab changes nothing about it.
  const chooseKind = (next: SourceKind) => {
    if (next !== kind) setAlias({ ...alias, isTyped: false })
    onKindChange(next)
  }
  // Choosing `orders` fills in an alias built from that name and distinct from those already
  // staged. Choosing another table replaces it, but once the user has typed `o2`, that stays
  // whatever is chosen.
  const choose = (choice: SourceChoice) => {
    setChosenOfKind({ ...chosenOfKind, [kind]: choice })
    if (!alias.isTyped)
      setAlias({ text: buildUniqueAlias(nameOfSource(choice.source), sources), isTyped: false })
  }

  // Takes the alias and the budget before the first await, so the request holds what was set when
  // the user submitted. Tables, and saved queries without `written`, are staged directly.
  const stage = async ({ source, written }: SourceChoice) => {
    const request = { alias: alias.text.trim(), rowBudget }
    if (source.kind === 'table' || !written) return addSource({ ...request, source })
    // The source's own connection comes after the spread, so it wins over one that `written` may
    // carry.
    const filled = await askForParameters({ ...written, connectionId: source.connectionId })
    // Without an answer nothing is staged and the dialog stays as it is. Otherwise the filled SQL
    // goes into a copy of the source, so the choice in the list keeps its parameters and asks
    // again next time.
    if (filled) await addSource({ ...request, source: { ...source, savedQuerySql: filled.sql } })
  }

  return (
    <Dialog
      size="lg"
      icon={Layers}
      title="Add Source to Sandbox"
      description="Stage a read-only snapshot into local in-memory DuckDB for cross-source joins."
      closeLabel="Close Add Source dialog"
      busy={isStaging}
      onClose={closeAddSourceModal}
      footer={
        <Truncate role="status" className="text-muted text-sm">
          {isStaging && connection
            ? `Fetching up to ${formatCount(rowBudget)} rows from ${connection.name}…`
            : 'Read-only local copy — upstream data is never modified.'}
        </Truncate>
      }
      submit={{
        label: isStaging ? 'Staging…' : 'Stage Source',
        icon: Plus,
        disabled: !chosen || aliasError !== undefined,
        // The button is already disabled without a choice; the check here also narrows the type
        // for `stage`.
        run: () => chosen && void stage(chosen),
      }}
    >
      <div className="flex flex-col gap-4">
        <ConnectionField
          connections={connections}
          connection={connection}
          disabled={isStaging}
          onChange={chooseConnection}
        />
        <section className="flex flex-col gap-1.5">
          <div className="flex items-end justify-between gap-3">
            <h3 className="font-medium text-secondary text-sm">2. Choose Table or Saved Query</h3>
            <Tabs
              aria-label="Source object kind"
              variant="segmented"
              value={kind}
              onChange={chooseKind}
              tabs={[
                { value: 'table', label: `Tables & Views (${choices.table.length})` },
                { value: 'saved_query', label: `Saved Queries (${choices.saved_query.length})` },
              ]}
            />
          </div>
          <SourceChoiceList
            kind={kind}
            choices={choices[kind]}
            chosen={chosen}
            onChoose={choose}
            search={search}
            onSearch={setSearch}
            notice={
              isLoading ? (
                <>
                  <Spinner /> Loading schema…
                </>
              ) : (
                loadError &&
                connection && (
                  <Callout
                    kind="error"
                    action={
                      <ReconnectButton
                        profile={connection}
                        error={loadError}
                        onSignIn={() => signInForSource(connection)}
                        onRetry={reload}
                      />
                    }
                  >
                    {loadError}
                  </Callout>
                )
              )
            }
          />
        </section>
        <div className="grid grid-cols-[minmax(0,1fr)_auto] gap-4">
          <Field label="3. DuckDB Alias" error={alias.text ? aliasError : undefined}>
            <TextField
              className="font-mono text-sm"
              placeholder="e.g. orders_pg"
              disabled={isStaging}
              value={alias.text}
              onChange={(text) => setAlias({ text, isTyped: true })}
            />
          </Field>
          <Field label="4. Row Budget per Source" hint="In-memory local DuckDB">
            <SegmentedControl
              value={String(rowBudget)}
              onChange={(rows) => setRowBudget(Number(rows))}
              options={ROW_BUDGET_OPTIONS.map((option) => ({ ...option, disabled: isStaging }))}
            />
          </Field>
        </div>
        {error && (
          <div ref={bringIntoView}>
            <Callout kind="error">{error}</Callout>
          </div>
        )}
      </div>
    </Dialog>
  )
}
