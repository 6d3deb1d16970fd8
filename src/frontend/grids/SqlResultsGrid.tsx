import { useState } from 'react'
import { ResultsGrid } from './results/ResultsGrid'
import { columnSignature, emptyView, startingView } from './results/resultsView'
import type { SqlResultsGridProps } from './sqlResultsGridProps'

/** One result of a query: sorted, filtered and searched in the window, over the rows it was given. */
export const SqlResultsGrid = (props: SqlResultsGridProps) => {
  const signature = columnSignature(props.resultSet.columns)
  const [view, setView] = useState(() => startingView(signature, props.initialViewState))
  // For other columns the view starts anew. Only the row of filter boxes stays open or closed.
  if (view.columnSignature !== signature)
    setView({ ...emptyView(signature), showColumnFilters: view.showColumnFilters })
  return <ResultsGrid key={signature} {...props} view={view} setView={setView} />
}
