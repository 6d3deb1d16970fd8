import type { ReactNode } from 'react'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { Tag } from '@/frontend/ui/Tag'
import type { EnvironmentTag } from '@/shared/connections/connectionProfile'

interface TargetLineProps {
  environment: EnvironmentTag
  /** Ends with the connection's name. */
  children: ReactNode
}

/** Under the title of a question about a run: where it goes. */
export const TargetLine = ({ environment, children }: TargetLineProps) => (
  <span className="flex min-w-0 items-center gap-2">
    <span className="truncate">{children}</span>
    <Tag tone={getEnvironmentStyle(environment).tone}>{environment}</Tag>
  </span>
)
