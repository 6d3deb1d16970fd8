import type { ReactNode } from 'react'

/** One, two or three cards in a row, as there is room. */
export const CardGrid = ({ children }: { children: ReactNode }) => (
  <div className="grid grid-cols-1 gap-3 @xl:grid-cols-2 @5xl:grid-cols-3">{children}</div>
)
