import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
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
  set({ wizardTitle: 'Q4_Customer_Revenue' })
  return get().setWizardIr(ir)
}

/** It counts as changed from the start, and comes back with its connection. */
export const isSalesCanvas = ({ catalog, wizardIr }: WorkbenchState): boolean =>
  catalog !== null && JSON.stringify(wizardIr) === JSON.stringify(buildDefaultSalesWizardIr(catalog))
