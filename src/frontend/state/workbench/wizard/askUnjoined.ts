/*
 * Decides whether a wizard query may start, and asks the user first when its connection is marked
 * as production and its graph has tables that no join links.
 */
import type { GetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { nameConnection } from '@/frontend/state/workbench/sql/queryTarget'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { confirmOnce } from '@/frontend/ui/overlay/confirm'
import { describeUnjoinedTables } from '@/shared/designer/unjoinedTables'

/** On production, a query whose tables were left unjoined runs only when the user says so. */
export const mayRunUnjoined = async (get: GetWorkbench): Promise<boolean> => {
  const { wizardIr, wizardConnectionId, activeConnectionId } = get()
  // The wizard's own connection goes before the active one, so the name in the question is that of
  // the database that runs the query.
  const { connectionName, environment } = nameConnection(wizardConnectionId ?? activeConnectionId ?? '', get)
  const { catalog } = findSqlScope({ connectionId: wizardConnectionId }, get())
  // Outside production this is false at once, and the graph isn't examined.
  const unjoined = environment === 'production' && describeUnjoinedTables(wizardIr, catalog)
  if (!unjoined) return true
  return confirmOnce({
    title: 'Run on production?',
    text: `${unjoined}, so every row meets every other. That can be far more rows than ${connectionName} should have to make.`,
    confirm: 'Run',
    danger: true,
  })
}
