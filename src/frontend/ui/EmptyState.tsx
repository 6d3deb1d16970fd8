import type { ReactNode } from 'react'
import type { Icon } from './icon'

type Sign = { icon: Icon; picture?: undefined } | { icon?: undefined; picture: ReactNode }

type EmptyStateProps = Sign & {
  title: string
  /** `h1` where it stands for a whole view. */
  titleAs?: 'strong' | 'h1'
  /** Buttons, the likeliest first. */
  actions?: ReactNode
  /** What would be here, or how to begin. */
  children?: ReactNode
}

/** Stands in the middle of the room it is given. */
export const EmptyState = ({
  icon: Icon,
  picture,
  title,
  titleAs: Title = 'strong',
  actions,
  children,
}: EmptyStateProps) => (
  <div className="place-content-center-safe grid h-full grid-cols-[minmax(0,auto)] justify-items-center gap-1 p-6 text-center">
    {Icon ? (
      <span className="mb-2 grid size-10 place-items-center rounded-xl border border-line bg-subtle text-muted">
        <Icon className="size-5" />
      </span>
    ) : (
      <div className="mb-3 max-w-full *:h-auto *:max-w-full">{picture}</div>
    )}
    <Title className="text-balance font-semibold text-lg">{title}</Title>
    {children && <p className="max-w-sm text-pretty text-secondary wrap-anywhere">{children}</p>}
    {actions && <div className="mt-3 flex max-w-full flex-wrap justify-center gap-2">{actions}</div>}
  </div>
)
