import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { buildDefaultSalesWizardIr } from '@/shared/designer/buildDefaultSalesWizardIr'

/** The ready-made query of the sales sample, on the canvas that any other database begins with empty. */
export const drawSalesCanvas = async (
  catalog: SchemaCatalog,
  set: SetWorkbench,
  get: GetWorkbench,
): Promise<void> => {
  const ir = buildDefaultSalesWizardIr(catalog)
  if (!ir) return
  const written = get().setWizardIr(ir)
  // It comes back with its connection, so nobody needs to save it.
  set({ wizardTitle: 'Q4_Customer_Revenue', wizardDirty: false })
  await written
}
