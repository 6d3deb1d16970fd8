/*
 * Picks the component that draws an explorer row from the row's kind.
 */
import { memo } from 'react'
import { EmptySection } from './EmptySection'
import { ExplorerItemRow } from './ExplorerItemRow'
import type { ExplorerRow } from './explorerRow'
import { RestOfSection } from './RestOfSection'
import { SectionHead } from './SectionHead'

/**
 * Thanks to memo a row is drawn again only when its object changes, so rows must be replaced, not
 * altered in place.
 */
export const RowView = memo(({ row }: { row: ExplorerRow }) => {
  switch (row.kind) {
    case 'section':
      return <SectionHead section={row.section} count={row.count} />
    case 'item':
      return <ExplorerItemRow row={row} />
    case 'rest':
      return <RestOfSection section={row.section} count={row.count} isWhole={row.isWhole} />
    default:
      return <EmptySection section={row.section} />
  }
})
