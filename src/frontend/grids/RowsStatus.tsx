import type { ResultSet } from '@/shared/data/queryResult'
import { summarizeRows } from './summarizeRows'

interface RowsStatusProps {
  /** Absent while others are on their way. */
  resultSet: ResultSet | false | undefined
  queryId: string | undefined
}

/** Tells a screen reader how many rows a run has brought. It has to be there before they are. */
export const RowsStatus = ({ resultSet, queryId }: RowsStatusProps) => (
  <p role="status" className="sr-only">
    {/* In an element of its own, or a run that brings as many rows as the last one isn't heard. */}
    {resultSet && (
      <span key={queryId}>
        {summarizeRows({ ...resultSet, totalRowCount: resultSet.totalRowCountEstimate })}
      </span>
    )}
  </p>
)
