/*
 * Tells the user that a category holds nothing, and offers a button for a first item where there
 * is one to offer. The category picks its step from a table, and the role's capabilities decide
 * whether the button appears. Favourites have no such step and get a text of their own.
 */
import { Plus } from 'lucide-react'
import { LIBRARY_CATEGORY_ICONS } from '@/frontend/library/categoryIcons'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { openNewInsight } from '@/frontend/state/workbench/tabs/newTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { EmptyState } from '@/frontend/ui/EmptyState'
import type { LibraryViewCategory } from '@/shared/library/libraryCategory'
import { getLibraryUnit } from '@/shared/library/libraryCategoryMeta'
import type { RoleCapabilityKey } from '@/shared/roles/roleCapabilities'

/**
 * Reads the store without subscribing, so the steps below get its current actions on the click.
 */
const getWorkbench = useWorkbenchStore.getState

/**
 * A category without an entry gets the message but no button.
 */
const FIRST_STEPS: Partial<
  Record<LibraryViewCategory, { label: string; needs: RoleCapabilityKey; run: () => void }>
> = {
  insights: { label: 'Create First Insight', needs: 'showInsights', run: () => openNewInsight('bar') },
  savedQueries: {
    label: 'New SQL Query',
    needs: 'showSqlEditor',
    run: () => getWorkbench().createSqlTab('New Query', 'SELECT 1;'),
  },
  worksheets: {
    label: 'Create First Worksheet',
    needs: 'showWorksheets',
    run: () => getWorkbench().openBlankWorksheet(),
  },
}

export const EmptyCategory = ({ category }: { category: LibraryViewCategory }) => {
  // Stays above the early return for favourites, because hooks must run in the same order on every
  // render.
  const capabilities = useCapabilities()
  const icon = LIBRARY_CATEGORY_ICONS[category]
  if (category === 'favorites') {
    return (
      <EmptyState icon={icon} title="No starred favorites yet">
        Click the star icon on any table, query, insight, or worksheet to keep it pinned across the sidebar
        and Library.
      </EmptyState>
    )
  }
  // Undefined for a category such as tables, and then `actions` is undefined too.
  const step = FIRST_STEPS[category]
  return (
    <EmptyState
      icon={icon}
      title={`No ${category === 'insights' ? 'insights' : getLibraryUnit(category, 0)} in this workspace yet`}
      actions={
        step &&
        capabilities[step.needs] && (
          <Button variant="primary" icon={Plus} onClick={step.run}>
            {step.label}
          </Button>
        )
      }
    >
      Create your first item or switch to another category above.
    </EmptyState>
  )
}
