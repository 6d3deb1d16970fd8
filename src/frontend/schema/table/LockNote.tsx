import { Lock } from 'lucide-react'

/** Where the tools for changes would be. */
export const LockNote = () => (
  <span className="flex shrink-0 items-center gap-1.5 text-muted text-sm">
    <Lock className="size-3" />
    Read-only source — DDL disabled
  </span>
)
