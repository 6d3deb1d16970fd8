import type { ComponentProps, KeyboardEvent, ReactNode } from 'react'
import { cx } from './cx'

interface ToolbarProps extends ComponentProps<'div'> {
  'aria-label': string
  /** 44 px at the head of a view, 36 px within it. */
  size?: 'normal' | 'small'
  /** What doesn't fit goes to a second line. */
  wraps?: boolean
  /** Without the line below, where the next bar belongs to it. */
  bare?: boolean
}

const heights = { normal: 'h-11', small: 'h-9' }
const wrappingHeights = { normal: 'min-h-11 flex-wrap py-1.5', small: 'min-h-9 flex-wrap py-1' }

const steps: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 }

const walk = (event: KeyboardEvent<HTMLElement>) => {
  const step = steps[event.key]
  const { target, currentTarget } = event
  if (event.defaultPrevented || step === undefined || !(target instanceof HTMLButtonElement)) return
  const buttons = [
    ...currentTarget.querySelectorAll<HTMLButtonElement>('button:enabled:not([tabindex="-1"])'),
  ]
  buttons[buttons.indexOf(target) + step]?.focus()
}

/** The left and right keys go from button to button and skip the fields between them. */
export const Toolbar = ({ size = 'normal', wraps, bare, className, ...rest }: ToolbarProps) => (
  <div
    role="toolbar"
    onKeyDown={walk}
    className={cx(
      'flex min-w-0 items-center gap-1.5 px-2.5',
      wraps ? wrappingHeights[size] : heights[size],
      !bare && 'border-line border-b',
      className,
    )}
    {...rest}
  />
)

/** What belongs together stands closer. */
export const ToolbarGroup = ({ children }: { children: ReactNode }) => (
  <div className="flex shrink-0 items-center gap-0.5">{children}</div>
)

export const ToolbarDivider = () => <span className="mx-1 h-4.5 w-px shrink-0 bg-hairline" />

/** Pushes what follows to the end. */
export const ToolbarSpacer = () => <span className="flex-1" />
