/*
 * Chooses the title, description and save label from the tabs with unsaved work. One tab is named
 * by its title and several are counted; a table among them changes the description, and for a
 * single tab the save label too.
 */
import type { DirtyTabEntry } from '@/frontend/state/workbench/tabs/tabClosePrompt'

/** What the dialog about unsaved work says. Tabs without any play no part in it. */
export const closeQuestion = (dirtyTabs: readonly DirtyTabEntry[]) => {
  const [first, ...others] = dirtyTabs
  const hasTableEdit = dirtyTabs.some(({ kind }) => kind === 'table')
  if (first && others.length === 0) {
    return {
      title: `Save changes to "${first.title}"?`,
      description: hasTableEdit
        ? 'This table has unsaved inline cell edits. Review and apply your changes or disregard them before closing.'
        : 'Your unsaved changes will be lost if you close this tab without saving.',
      save: hasTableEdit ? 'Review & Save Edits' : 'Save & Close',
    }
  }
  // An empty list has no first entry and also lands here, giving a count of 0, so callers should
  // ask only when there is a tab to save.
  return {
    title: `Save changes to ${dirtyTabs.length} tabs?`,
    description: hasTableEdit
      ? 'These tabs have unsaved changes (including staged table edits). Save your work or disregard changes to close them.'
      : 'Your unsaved changes in these tabs will be lost if you close them without saving.',
    save: 'Save All & Close',
  }
}
