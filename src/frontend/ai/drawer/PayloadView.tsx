/*
 * Shows what the assistant is given as context: a short form inside the privacy panel and a larger
 * one in a dialog. Both read the same preview from the conversation store, which also holds the
 * loading and open flags. Whether the attached error may quote row values is worked out from that
 * preview, and this decides the wording and colour of the labels in both places. Without a preview
 * a fixed placeholder stands in the block.
 */
import { Maximize2, ShieldCheck } from 'lucide-react'
import { closeInspector, openInspector, useConversationStore } from '@/frontend/ai/conversationStore'
import { SqlBlock } from '@/frontend/common/sql/SqlBlock'
import { SqlText } from '@/frontend/common/sql/SqlText'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { Spinner } from '@/frontend/ui/Spinner'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { mayQuoteRowValues } from '@/shared/ai/mayQuoteRowValues'
import type { SchemaContextPreview } from '@/shared/ai/schemaContext'

const EMPTY_PAYLOAD = { containsRowData: false, privacyPolicy: 'schema_only_zero_row_data', tables: [] }
/**
 * Shown as plain text when there is no preview and none is loading. It never passes through the
 * SQL view.
 */
const PLACEHOLDER = `${JSON.stringify(EMPTY_PAYLOAD, null, 2)}\n-- Connect to a database to inspect live DDL metadata`

/**
 * The total appears only when some tables were left out: 12 tables out of 40 read "12 of 40
 * tables", while 12 out of 12 read "12 tables".
 */
const summarize = ({ databaseName, tableCount, totalTableCount, estimatedTokens }: SchemaContextPreview) => {
  const tables = totalTableCount > tableCount ? `${tableCount} of ${totalTableCount}` : tableCount
  return `${databaseName} · ${tables} tables · ~${estimatedTokens} tokens`
}

/**
 * These two labels exclude each other. The first may stand only where the attached error isn't
 * judged to quote values, so both views ask mayQuoteRowValues before choosing.
 */
const NO_ROW_DATA = 'containsRowData: false'
const MAY_QUOTE = 'an error that may quote values'

/**
 * Needs a preview, so the caller mounts it only when there is one. The query with its title and
 * error is drawn only if a query is included, and the schema is drawn in every case. The note
 * about zero rows gives way when the error may quote some.
 */
const ContextInspector = ({ preview }: { preview: SchemaContextPreview }) => {
  const { dialect, schemaDdl, includedQuerySql, includedQueryTitle, includedQueryError } = preview
  const quotesRows = mayQuoteRowValues(includedQueryError)
  return (
    <Dialog
      size="lg"
      icon={ShieldCheck}
      tone="mint"
      title="AI Context Inspector"
      description={`${summarize(preview)} · ${quotesRows ? MAY_QUOTE : NO_ROW_DATA}`}
      cancel={null}
      onClose={closeInspector}
    >
      <div className="flex flex-col gap-2">
        {includedQuerySql && (
          <>
            <div className="flex items-baseline justify-between gap-3 text-sm">
              <Truncate className="font-semibold">Active Query Window ({includedQueryTitle})</Truncate>
              {!quotesRows && <span className="shrink-0 text-muted">SQL text only · zero rows</span>}
            </div>
            <SqlBlock label="Active query">
              <SqlText sql={includedQuerySql} dialect={dialect} />
            </SqlBlock>
            {includedQueryError && <Callout kind="warning">Error attached: {includedQueryError}</Callout>}
          </>
        )}
        <SqlBlock label="Schema context" height="whole">
          <SqlText sql={schemaDdl} dialect={dialect} />
        </SqlBlock>
      </div>
    </Dialog>
  )
}

/** The exact text that is sent to the provider. */
export const PayloadView = () => {
  const preview = useConversationStore((state) => state.contextPreview)
  // Loading replaces the summary and the payload block, but not the tag or the button. These go by
  // the preview, so one that is still held while a new one is built can be opened in the meantime.
  const isLoading = useConversationStore((state) => state.payloadLoading)
  // The flag alone opens nothing: the dialog also waits for a preview, and it closes if the
  // preview goes away.
  const showsInspector = useConversationStore((state) => state.contextModalOpen)
  // Without a preview there is no error either, so undefined is passed on here.
  const quotesRows = mayQuoteRowValues(preview?.includedQueryError)
  return (
    <>
      <div className="-mr-1 flex h-6 items-center justify-between">
        <Tag tone={quotesRows ? 'amber' : 'mint'} writing={quotesRows ? 'words' : 'code'}>
          {quotesRows ? 'Schema and an error text' : NO_ROW_DATA}
        </Tag>
        {preview && (
          <Button size="small" variant="muted" icon={Maximize2} onClick={() => void openInspector()}>
            Expand inspector
          </Button>
        )}
      </div>
      {isLoading ? (
        <p role="status" className="flex items-center gap-1.5 text-secondary">
          <Spinner />
          Building schema-only payload preview…
        </p>
      ) : (
        <>
          {preview && (
            <Truncate className="text-secondary">
              {summarize(preview)} · {quotesRows ? MAY_QUOTE : 'zero row data'}
            </Truncate>
          )}
          <SqlBlock label="Payload">
            {preview ? <SqlText sql={preview.schemaDdl} dialect={preview.dialect} /> : PLACEHOLDER}
          </SqlBlock>
        </>
      )}
      {showsInspector && preview && <ContextInspector preview={preview} />}
    </>
  )
}
