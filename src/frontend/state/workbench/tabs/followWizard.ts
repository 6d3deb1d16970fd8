/*
 * Works out the label of the wizard's tab on every change of the workbench and writes it back if
 * it differs.
 */
import type { StoreApi } from 'zustand'
import type { WorkbenchStore } from '@/frontend/state/workbench/actionGroup'
import { isWizardTab } from '@/frontend/state/workbench/wizard/wizardQuery'
import { isWizardDirty } from './collectDirtyTabs'
import { labelTabs } from './labelTabs'

/** The wizard's tab is named and marked like the query that it shows. */
export const followWizard = (store: Pick<StoreApi<WorkbenchStore>, 'subscribe' | 'setState'>) =>
  store.subscribe((state) => {
    const { workspaceTabs, wizardTitle } = state
    const label = { title: wizardTitle || 'Brackwell', dirty: isWizardDirty(state) }
    const labelled = labelTabs(workspaceTabs, isWizardTab, label)
    // Writing calls this subscriber again; the unchanged list that `labelTabs` then returns ends
    // the loop.
    if (labelled !== workspaceTabs) store.setState({ workspaceTabs: labelled })
  })
