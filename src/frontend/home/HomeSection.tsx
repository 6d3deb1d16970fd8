/*
 * Frames a part of the home view with a heading, an optional count beside it and an optional
 * action at the right edge.
 */
import type { ReactNode } from 'react'
import { Count } from '@/frontend/ui/Count'

interface HomeSectionProps {
  title: string
  /**
   * Compared with undefined, so a count of 0 is still shown.
   */
  count?: number
  action?: ReactNode
  children: ReactNode
}

export const HomeSection = ({ title, count, action, children }: HomeSectionProps) => (
  <section>
    <header className="mb-2.5 flex min-h-5 flex-wrap items-center gap-2">
      <div className="kx-glass-section-heading flex items-center gap-2">
        <h2 className="font-semibold">{title}</h2>
        {count !== undefined && <Count value={count} />}
      </div>
      <span className="ml-auto">{action}</span>
    </header>
    {children}
  </section>
)
