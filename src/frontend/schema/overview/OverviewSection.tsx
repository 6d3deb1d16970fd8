import type { ReactNode } from 'react'
import type { Icon } from '@/frontend/ui/icon'

interface OverviewSectionProps {
  icon: Icon
  title: string
  note: string
  children: ReactNode
}

/** A card of rows with hairlines between them. */
export const OverviewSection = ({ icon: Icon, title, note, children }: OverviewSectionProps) => (
  <section className="overflow-hidden rounded-xl border border-line shadow-low">
    <header className="flex h-9 items-center gap-2 border-line border-b bg-subtle px-3.5">
      <span className="text-muted">
        <Icon />
      </span>
      <h2 className="font-semibold">{title}</h2>
      <span className="ml-auto text-muted text-sm">{note}</span>
    </header>
    {children}
  </section>
)
