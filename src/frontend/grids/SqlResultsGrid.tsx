import type { SqlResultsGridProps } from './sqlResultsGridProps'

export const SqlResultsGrid = ({ resultSet, leftToolbar }: SqlResultsGridProps) => (
  <div className="flex h-full flex-col">
    <div className="flex items-center gap-2 px-3">{leftToolbar}</div>
    <p className="p-3">{resultSet.rows.length} rows</p>
  </div>
)
