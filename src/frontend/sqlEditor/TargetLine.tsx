import type { ReactNode } from 'react'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { Tag } from '@/frontend/ui/Tag'
import type { EnvironmentTag } from '@/shared/connections/connectionProfile'
import { SessionTags } from './SessionTags'

interface TargetLineProps {
  target: { connectionId: string; environment: EnvironmentTag }
  /** Ends with the connection's name. */
  children: ReactNode
}

/** Under the title of a question about a run: where it goes. */
export const TargetLine = ({ target: { connectionId, environment }, children }: TargetLineProps) => (
  <span className="flex min-w-0 flex-wrap items-center gap-x-2 gap-y-1">
    <span className="truncate">{children}</span>
    <Tag tone={getEnvironmentStyle(environment).tone}>{environment}</Tag>
    <SessionTags connectionId={connectionId} />
  </span>
)
