import { useEffect, useRef, useState } from 'react'
import { useInspectedSource } from '@/frontend/schema/useInspectedSource'
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { newQueryId } from '@/frontend/state/workbench/sql/executeQuery'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { bringIntoView } from '@/frontend/ui/bringIntoView'
import { focusFirst } from '@/frontend/ui/overlay/focusFirst'
import { useLayer } from '@/frontend/ui/overlay/useLayer'
import { isLostServer } from '@/shared/connections/noAnswer'
import { QUERY_CANCELLED } from '@/shared/data/queryResult'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { SchemaDdlOperation } from '@/shared/data/schemaDdl'
import { extractErrorMessage } from '@/shared/errorMessage'
import { buildSchemaDdlSql } from '@/shared/sql/ddl/buildSchemaDdlSql'
import { validateSchemaDdlOperation } from '@/shared/sql/ddl/validateSchemaDdlOperation'

interface ChangeTexts {
  done: string
  /** For a refusal that gives no reason. */
  refused: string
  /** For a failure without a message. */
  failed: string
  /** Says that the name is taken, if it is. */
  taken?: string | false
}

/** A change that the user prepares: its statement, and what becomes of it. */
export const useSchemaChange = (
  table: CatalogTable,
  operation: SchemaDdlOperation,
  texts: ChangeTexts,
  close: () => void,
  /** For a form that waits while another page is shown. */
  isKept = () => false,
) => {
  const { connectionId, dialect, environment } = useInspectedSource()
  const [isConfirmed, setConfirmed] = useState(false)
  /** The id of the running statement. */
  const [running, setRunning] = useState<string>()
  const [isCancelling, setCancelling] = useState(false)
  const [failure, setFailure] = useState<{ sql: string; text: string }>()
  /** Null once it is gone from the page. */
  const form = useRef<HTMLElement>(null)

  const target = { schema: table.schema, tableName: table.name }
  const { errors, warnings } = validateSchemaDdlOperation(operation, dialect, target)
  const { sql } = buildSchemaDdlSql(operation, dialect, target)
  const needsConfirmation = environment === 'production'
  const isReady = sql !== '' && !texts.taken && !running && (isConfirmed || !needsConfirmation)

  const fail = (text: string) => {
    if (form.current) setFailure({ sql, text })
    else showToast(text, 'error')
  }

  const apply = async () => {
    if (!isReady || !connectionId) return
    const { applyCatalogUpdate, refreshCatalog } = useWorkbenchStore.getState()
    const queryId = newQueryId('ddl')
    setRunning(queryId)
    setFailure(undefined)
    try {
      const request = { connectionId, ...target, operation, confirmed: true, queryId }
      const reply = await workbench.schema.applyDdl(request)
      if (!reply.ok) {
        if (reply.error === QUERY_CANCELLED) return close()
        // After a late stop or a lost line it may be made all the same. And if the table is gone, so is this form.
        if (!isLostServer(reply.error)) await refreshCatalog()
        return fail(reply.error || texts.refused)
      }
      // The change is made, even when the schema couldn't be read again after it.
      if (reply.catalog) applyCatalogUpdate(reply.catalog)
      if (form.current || isKept()) close()
      showToast(texts.done, 'success')
    } catch (error) {
      fail(extractErrorMessage(error) || texts.failed)
    } finally {
      setRunning(undefined)
      setCancelling(false)
    }
  }

  /** Closes the form. A running statement is stopped first, and the form stays until that is certain. */
  const cancel = () => {
    if (!running || !connectionId) return close()
    setCancelling(true)
    workbench.query.cancel(connectionId, running).catch(() => {})
  }
  const dismiss = () => {
    cancel()
    return true
  }
  useLayer(form, { kind: 'panel', dismiss, show: focusFirst })
  useEffect(() => bringIntoView(form.current), [])

  return {
    /** For the element around its fields. */
    form,
    /** Empty as long as it can't be built. */
    sql,
    errors: texts.taken ? [texts.taken, ...errors] : errors,
    warnings,
    needsConfirmation,
    isConfirmed,
    setConfirmed,
    isReady,
    submitting: running !== undefined,
    isCancelling,
    apply,
    cancel,
    /** Shown only for the statement that failed, not for a changed one. */
    serverError: failure?.sql === sql ? failure.text : undefined,
  }
}

export type SchemaChange = ReturnType<typeof useSchemaChange>
