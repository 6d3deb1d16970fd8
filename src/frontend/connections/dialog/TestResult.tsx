/*
 * Shows the outcome of a connection test as a success or an error callout.
 */
import { bringIntoView } from '@/frontend/ui/bringIntoView'
import { Callout } from '@/frontend/ui/Callout'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'

/**
 * An empty `serverVersion` drops out of the joined text, so 3 ms gives "Connected · 3 ms".
 */
export const TestResult = ({ result }: { result: ConnectionTestResult }) => (
  <div ref={bringIntoView} className="scroll-mb-5 whitespace-pre-line">
    {result.ok ? (
      <Callout kind="success">
        {['Connected', `${result.latencyMs} ms`, result.serverVersion].filter(Boolean).join(' · ')}
      </Callout>
    ) : (
      <Callout kind="error">{result.error || 'Connection test failed'}</Callout>
    )}
  </div>
)
