/*
 * Builds the wizard's group of workbench actions, each entry being what `notBuilt` returns for
 * that action's name. The factory takes no arguments, so this code itself neither reads nor
 * changes the workbench state.
 */
import type { ActionGroup } from './actionGroup'
import { notBuilt } from './notBuilt'
import type { WizardActions } from './workbenchActions'

/**
 * The string repeats the key, so renaming an action means changing both.
 */
export const createWizardActions: ActionGroup<WizardActions> = () => ({
  openFederationInWizard: notBuilt('openFederationInWizard'),
  setWizardIr: notBuilt('setWizardIr'),
  moveWizardTables: notBuilt('moveWizardTables'),
  setWizardTitle: notBuilt('setWizardTitle'),
  openTableInWizard: notBuilt('openTableInWizard'),
  autoJoinWizardTables: notBuilt('autoJoinWizardTables'),
  openSqlInWizard: notBuilt('openSqlInWizard'),
  runWizardQuery: notBuilt('runWizardQuery'),
  setWizardLimit: notBuilt('setWizardLimit'),
  runWizardInline: notBuilt('runWizardInline'),
  setWizardInlineResultsMaximized: notBuilt('setWizardInlineResultsMaximized'),
  clearWizardInlineResult: notBuilt('clearWizardInlineResult'),
  openWizardSqlInEditor: notBuilt('openWizardSqlInEditor'),
})
