import { Truncate } from '@/frontend/ui/Truncate'

/** A name or type in a list. In a narrow view it leaves room for its neighbours. */
export const Mono = ({ children }: { children: string }) => (
  <Truncate className="max-w-[28cqw] select-text font-mono text-sm">{children}</Truncate>
)
