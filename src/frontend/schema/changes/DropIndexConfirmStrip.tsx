/*
 * Asks before a secondary index is dropped. The table and the index name alone define the
 * drop_index change, so no form is kept; useSchemaChange supplies the statement, the flags and the
 * actions. Both the close icon and the Cancel button go through its cancel, and the confirm button
 * waits for isReady.
 */
import { ShieldAlert, Trash2, X } from 'lucide-react'
import { SqlListing } from '@/frontend/schema/SqlListing'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { Notices, Refusal } from './Notices'
import { ProductionConsent } from './ProductionConsent'
import { useSchemaChange } from './useSchemaChange'

interface DropIndexConfirmStripProps {
  table: CatalogTable
  indexName: string
  onClose: () => void
}

export const DropIndexConfirmStrip = ({ table, indexName, onClose }: DropIndexConfirmStripProps) => {
  // No message for a taken name is passed, since dropping an index brings in no new name.
  const change = useSchemaChange(
    table,
    { kind: 'drop_index', indexName },
    {
      done: `Dropped index "${indexName}" from ${table.fullName}`,
      refused: 'Failed to drop index.',
      failed: 'Failed to drop index.',
    },
    onClose,
  )
  // Either the statement or the first error is shown, not both: the error takes the place of the
  // SQL while that is empty.
  const { form, sql, errors, serverError, isReady, submitting, isCancelling, apply, cancel } = change
  // Cancel carries the autofocus mark, not the button that drops the index, so a stray key press
  // is less likely to confirm.
  return (
    <section
      ref={form}
      aria-label={`Confirm dropping index ${indexName}`}
      className="grid scroll-my-3 gap-2.5 bg-rose px-3 py-2.5"
    >
      <header className="flex items-center gap-2 text-rose-fg">
        <ShieldAlert />
        <h3 className="min-w-0 flex-1 font-semibold [overflow-wrap:anywhere]">
          Drop secondary index “{indexName}”?
        </h3>
        <IconButton icon={X} label="Cancel drop index" size="small" onClick={cancel} />
      </header>
      {sql ? (
        <SqlListing
          label="SQL"
          sql={sql}
          className="rounded-lg border border-rose-fg/25 bg-surface px-3 py-2"
        />
      ) : (
        <Notices kind="error" texts={errors.slice(0, 1)} />
      )}
      {serverError && <Refusal text={serverError} />}
      <footer className="flex flex-wrap items-center gap-1.5">
        {change.needsConfirmation && (
          <ProductionConsent change={change}>I confirm dropping this index on Production</ProductionConsent>
        )}
        <Button data-autofocus className="ml-auto" busy={isCancelling} onClick={cancel}>
          Cancel
        </Button>
        <Button
          variant="danger"
          icon={Trash2}
          busy={submitting}
          disabled={!isReady && !submitting}
          onClick={() => void apply()}
        >
          {submitting ? 'Dropping…' : 'Confirm Drop Index'}
        </Button>
      </footer>
    </section>
  )
}
