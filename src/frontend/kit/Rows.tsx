/*
 * Layout for the examples: `Rows` stacks its children, `Row` sets them side by side and wraps.
 */
import type { ReactNode } from 'react'

export const Rows = ({ children }: { children: ReactNode }) => <div className="grid gap-2.5">{children}</div>

export const Row = ({ children }: { children: ReactNode }) => (
  <div className="flex flex-wrap items-center gap-2">{children}</div>
)
