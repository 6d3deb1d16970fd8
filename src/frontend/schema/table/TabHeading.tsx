import type { ReactNode } from 'react'

interface TabHeadingProps {
  title: string
  /** What stands right behind it. */
  beside?: ReactNode
  /** Tools, or a note in their place, at the end. */
  children?: ReactNode
}

export const TabHeading = ({ title, beside, children }: TabHeadingProps) => (
  <header className="flex min-h-7 shrink-0 flex-wrap items-center gap-x-3 gap-y-1.5">
    <h2 className="font-semibold">{title}</h2>
    {beside}
    <div className="ml-auto flex items-center gap-1.5">{children}</div>
  </header>
)
