import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { buildDefaultSalesWizardIr } from '@/shared/designer/buildDefaultSalesWizardIr'

/** The ready-made query of the sales sample, once its SQL is written; null for any other database. */
export const drawSalesCanvas = (
  catalog: SchemaCatalog,
  set: SetWorkbench,
  get: GetWorkbench,
): Promise<void> | null => {
  const ir = buildDefaultSalesWizardIr(catalog)
  if (!ir) return null
  const written = get().setWizardIr(ir)
  // It comes back with its connection, so nobody needs to save it.
  set({ wizardTitle: 'Q4_Customer_Revenue', wizardDirty: false })
  return written
}
