import { useEffect, useState } from 'react'
import { useShownSqlTab } from './useShownSqlTab'

/** Most runs are over at once. Only one that takes longer shows that it is under way. */
const NOTICED_AFTER_MS = 150

export const useLastingRun = (): boolean => {
  const runId = useShownSqlTab(({ running, lastQueryId }) => (running ? lastQueryId : undefined))
  const [noticed, setNoticed] = useState<string>()
  useEffect(() => {
    const timer = setTimeout(() => setNoticed(runId), NOTICED_AFTER_MS)
    return () => clearTimeout(timer)
  }, [runId])
  return runId !== undefined && runId === noticed
}
