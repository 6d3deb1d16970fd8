import { Table2 } from 'lucide-react'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { ProgressBar } from '@/frontend/ui/ProgressBar'
import { Skeleton } from '@/frontend/ui/Skeleton'
import type { KitExample } from './KitPage'
import { Rows } from './layout'

export const messageExamples: KitExample[] = [
  {
    title: 'Callout',
    show: () => (
      <div className="grid gap-2">
        <Callout kind="info" action={<Button size="small">Reload</Button>}>
          The file changed on disk.
        </Callout>
        <Callout kind="success" title="Connected" onDismiss={() => {}}>
          in 12 ms
        </Callout>
        <Callout kind="warning">This is a production connection. Every change is asked for twice.</Callout>
        <Callout kind="error" title="Query failed" action={<Button size="small">Retry</Button>}>
          near "FORM": syntax error in line 5 of Monthly_Revenue
        </Callout>
      </div>
    ),
  },
  {
    title: 'EmptyState',
    show: () => (
      <div className="rounded-xl border border-line">
        <EmptyState
          icon={Table2}
          title="No rows yet"
          actions={
            <>
              <Button variant="primary">Run query</Button>
              <Button>Open sample</Button>
            </>
          }
        >
          Run a query and its rows appear here.
        </EmptyState>
      </div>
    ),
  },
  {
    title: 'ProgressBar, Skeleton',
    show: () => (
      <Rows>
        <ProgressBar aria-label="Import" value={0.62} />
        <ProgressBar aria-label="Connecting" />
        <div className="flex items-center gap-3">
          <Skeleton className="size-9 rounded-lg" />
          <div className="grid flex-1 gap-2">
            <Skeleton className="h-3 w-2/5" />
            <Skeleton className="h-3 w-4/5" />
          </div>
        </div>
      </Rows>
    ),
  },
]
