import { GitCommitHorizontal } from 'lucide-react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Tag } from '@/frontend/ui/Tag'

/** All tabs of a connection share one session. This tells what they have made of it. */
export const SessionTags = ({ connectionId }: { connectionId: string | null }) => {
  const session = useWorkbenchStore(({ sessions }) =>
    sessions.find((one) => one.connectionId === connectionId),
  )
  const look = { tone: 'amber', writing: 'words' } as const
  return (
    <>
      {session?.place && <Tag {...look}>{`In ${session.place}`}</Tag>}
      {session?.isInTransaction && (
        <Tag {...look} icon={GitCommitHorizontal}>
          Open transaction
        </Tag>
      )}
    </>
  )
}
