/*
 * Holds two small pieces of pane chrome: a heading bar with room for controls after its title, and
 * a rounded pill for a short status in one of two tones.
 */
import type { ReactNode } from 'react'
import { cx } from '@/frontend/ui/cx'
import { toneLook } from '@/frontend/ui/tone'

export const PaneHeading = ({ title, children }: { title: string; children: ReactNode }) => (
  <header className="flex h-8 shrink-0 items-center gap-2 border-line border-b bg-subtle pr-2.5 pl-3.5">
    <h2 className="truncate font-semibold text-sm">{title}</h2>
    {children}
  </header>
)

interface StatusPillProps {
  tone: 'mint' | 'amber'
  title?: string
  children: ReactNode
}

/**
 * Title and children go to the span through the rest props.
 */
export const StatusPill = ({ tone, ...rest }: StatusPillProps) => (
  <span
    className={cx(
      'inline-flex h-5 shrink-0 items-center gap-1 whitespace-nowrap rounded-full px-2 font-medium text-xs tabular-nums',
      toneLook[tone],
    )}
    {...rest}
  />
)
