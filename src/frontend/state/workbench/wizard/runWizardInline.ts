/*
 * Runs the wizard's query and puts the result into the wizard. A run passes several gates in
 * order: settled text, a connection, parameter values, the safety check, the role check and the
 * question about unjoined tables. After each of these waits it stops if the wizard has moved on to
 * another query. Once through, it takes an id, and only the run with the newest id may store its
 * result or report its failure.
 */
import { askForParameters } from '@/frontend/common/askForParameters'
import { useOnboardingStore } from '@/frontend/onboarding/onboardingStore'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { reportFailure, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { executeQuery, newQueryId } from '@/frontend/state/workbench/sql/executeQuery'
import { findQueryTarget, type QueryTarget } from '@/frontend/state/workbench/sql/queryTarget'
import { findRoleDoubt } from '@/frontend/state/workbench/sql/roleLimits'
import { confirmOnce } from '@/frontend/ui/overlay/confirm'
import { extractErrorMessage } from '@/shared/errorMessage'
import { isSandboxClosed } from '@/shared/federation/federationConnectionId'
import { detectSqlRowLimit } from '@/shared/sql/rowLimits/findTopLevelLimitClause'
import { normalizeRowLimit } from '@/shared/sql/rowLimits/rowLimit'
import { mayRunUnjoined } from './askUnjoined'
import { settleWizardSql, watchWizardQuery } from './wizardQuery'

const FAILED = 'Query execution failed'

/** Why the wizard doesn't run a statement; null when it does. What can't be checked doesn't run. */
const findRefusal = async (sql: string, { dialect, connectionId }: QueryTarget): Promise<string | null> => {
  // In such a role `executeQuery` runs only statements that read.
  if (!useRoleStore.getState().capabilities.showSqlEditor) return null
  try {
    const { requiresConfirmation, summary } = await workbench.query.analyzeSafety(sql, dialect, connectionId)
    // The caller only tests whether there is a text, so an empty summary needs this fallback; an
    // empty string would let the statement run.
    const refusal = summary || 'Destructive SQL is blocked from inline Brackwell execution'
    return requiresConfirmation ? refusal : null
  } catch (error) {
    return extractErrorMessage(error) || FAILED
  }
}

const mayRunInRole = async (sql: string, target: QueryTarget): Promise<boolean> => {
  // A check that fails becomes a doubt of its own, so the user is asked instead of the statement
  // running unasked.
  const doubt = await findRoleDoubt(sql, target).catch(() => 'This statement could not be checked.')
  return (
    doubt === undefined || confirmOnce({ title: 'Change data?', text: doubt, confirm: 'Run', danger: true })
  )
}

export const createRunWizardInline = (set: SetWorkbench, get: GetWorkbench) => {
  // Shared by the runs of this store: a newer run writes its id here, and the older one then finds
  // itself overtaken.
  let latestQueryId: string | undefined

  return async (): Promise<void> => {
    const isSameQuery = watchWizardQuery(get)
    await settleWizardSql(get)
    const { wizardIr, wizardSql, wizardConnectionId } = get()
    const writtenSql = wizardSql.trim()
    if (!writtenSql || !isSameQuery()) return
    const target = findQueryTarget({ connectionId: wizardConnectionId }, get)
    if (!target) return
    const { connectionId, dialect } = target
    // From here on the filled text is checked and run, while the written one, with its parameters,
    // is only kept beside the result.
    const filled = await askForParameters({ sql: writtenSql, connectionId, dialect })
    if (!filled || !isSameQuery()) return
    const { sql } = filled
    const refusal = await findRefusal(sql, target)
    if (!isSameQuery()) return
    if (refusal) return showToast(refusal, 'error')
    if (!(await mayRunInRole(sql, target)) || !isSameQuery()) return
    if (!(await mayRunUnjoined(get)) || !isSameQuery()) return

    const queryId = newQueryId('wiz')
    // The id is taken after the questions, so a run that the user turns down doesn't overtake one
    // that is still at work.
    latestQueryId = queryId
    const isLatest = () => latestQueryId === queryId && isSameQuery()
    set({ wizardRunning: true })
    try {
      // The graph's limit goes before the one in the text: with 10 in the graph and LIMIT 5 in the
      // SQL, 10 is passed on, and with neither, 0.
      const maxRows = normalizeRowLimit(wizardIr.limit ?? detectSqlRowLimit(sql, dialect) ?? 0)
      const result = await executeQuery({ connectionId, sql, maxRows, queryId }, dialect, set)
      // An overtaken run leaves the flag alone, because the newer run is still using it.
      if (isLatest()) set({ wizardInlineResult: { ...result, writtenSql }, wizardRunning: false })
      // A failed query can also come back as a result with an error in it. That result is stored
      // like any other, and the toast comes on top, except where the error says that the sandbox
      // is closed.
      if (result.error !== undefined) {
        if (isLatest() && !isSandboxClosed(connectionId, result.error)) showToast(result.error, 'error')
      } else if (wizardIr.joins.length > 0) {
        // This counts for a successful run with a join even when a newer run has taken over the
        // display.
        useOnboardingStore.getState().completeChecklistStep('build_visual_join')
      }
    } catch (error) {
      if (!isLatest()) return
      set({ wizardRunning: false })
      reportFailure(error, FAILED)
    }
  }
}
