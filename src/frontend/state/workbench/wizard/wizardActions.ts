/*
 * Puts the wizard's actions together into one group on the store's set and get, and adds those for
 * the row limit, the title and the display of the result. A new limit reaches the SQL in one of
 * two ways, depending on whether the graph is paused, and the query then runs at once.
 */
import type { ActionGroup } from '@/frontend/state/workbench/actionGroup'
import type { WizardActions } from '@/frontend/state/workbench/workbenchActions'
import { applySqlRowLimit } from '@/shared/sql/rowLimits/applySqlRowLimit'
import { createOpenSqlInWizard } from './openSqlInWizard'
import { openWizardSqlInEditor } from './openWizardSqlInEditor'
import { createRunWizardInline } from './runWizardInline'
import { createWizardGraphActions } from './wizardGraphActions'
import { withWizardEdit } from './wizardQuery'

export const createWizardActions: ActionGroup<WizardActions> = (set, get) => ({
  ...createWizardGraphActions(set, get),
  openSqlInWizard: createOpenSqlInWizard(set, get),
  openWizardSqlInEditor: () => openWizardSqlInEditor(set, get),
  runWizardInline: createRunWizardInline(set, get),

  setWizardLimit: async (limit) => {
    const { wizardIr, wizardSql } = get()
    // Zero or less means no limit, which the graph stores as undefined.
    const ir = { ...wizardIr, limit: limit > 0 ? limit : undefined }
    // A paused graph doesn't describe the text, so the limit is written into the text. SQL emitted
    // from that graph would replace what the user wrote.
    if (ir.visualSync === 'paused' && wizardSql.trim()) {
      const { sql } = applySqlRowLimit(wizardSql, limit, ir.dialect)
      set((state) => ({ ...withWizardEdit(state, { wizardIr: ir }), wizardSql: sql, wizardDirty: true }))
    } else void get().setWizardIr(ir)
    // The run settles the wizard's text first, so the SQL of a drawn graph isn't awaited above.
    await get().runWizardInline()
  },

  setWizardTitle: (wizardTitle) => set((state) => withWizardEdit(state, { wizardTitle })),
  setWizardInlineResultsMaximized: (wizardInlineResultsMaximized) => set({ wizardInlineResultsMaximized }),
  clearWizardInlineResult: () => set({ wizardInlineResult: null, wizardInlineResultsMaximized: false }),
})
