/*
 * Chooses the short mark at the end of an item's row by the item's kind: a visual's badge, a draft
 * tag, a sheet count, a query or file type, or a table's estimated rows.
 */
import { VisualBadge } from '@/frontend/insights/VisualBadge'
import type { ExplorerItem } from '@/frontend/state/items/explorerItem'
import { Tag } from '@/frontend/ui/Tag'
import { countOf, formatRowCount } from '@/shared/counts'
import { isWizardSavedQuery } from '@/shared/queries/isWizardSavedQuery'

const typeLabels = { table: 'Table', view: 'View', procedure: 'Proc', function: 'Fn', trigger: 'Trig' }

const Quiet = ({ children }: { children: string }) => (
  <span className="font-medium text-2xs uppercase tracking-[0.04em]">{children}</span>
)

/** A word or a figure at the end of an item's row. */
export const ItemBadge = ({ item, showType }: { item: ExplorerItem; showType: boolean }) => {
  switch (item.kind) {
    case 'insight':
      return <VisualBadge visualType={item.insight.visualType} />
    case 'worksheet': {
      const { isDraft, sheetCount } = item.worksheet
      // Drafts leave here, so the sheet count is for saved worksheets only.
      if (isDraft) return <Tag tone="amber">Draft</Tag>
      return countOf(sheetCount, 'sheet')
    }
    case 'savedQuery':
      return <Quiet>{isWizardSavedQuery(item.query) ? 'Wizard' : 'SQL'}</Quiet>
    case 'localFile':
      return <Quiet>{item.fileConn.type}</Quiet>
    default:
      // showType hides the estimate. Without it, a table whose estimate is undefined gets no
      // badge, as do views, procedures, functions and triggers.
      if (showType) return <Quiet>{typeLabels[item.kind]}</Quiet>
      return item.kind === 'table' && item.table.rowCountEstimate !== undefined
        ? formatRowCount(item.table.rowCountEstimate)
        : null
  }
}
