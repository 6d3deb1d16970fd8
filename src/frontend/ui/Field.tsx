import { type ReactNode, useId } from 'react'
import { cx } from './cx'
import { FieldContext } from './fieldAria'

interface FieldProps {
  label: ReactNode
  /** A count or a few words at the end of the label's line. */
  aside?: string
  hint?: ReactNode
  error?: ReactNode
  /** Label on the left, control on the right: the rows of a settings pane. */
  inline?: boolean
  className?: string
  /** One control of the kit. It finds its label, hint and error by itself. */
  children: ReactNode
}

export const Field = ({ label, aside, hint, error, inline, className, children }: FieldProps) => {
  const id = useId()
  const note = error ?? hint
  const aria = {
    id,
    'aria-labelledby': `${id}-label`,
    'aria-describedby': note ? `${id}-note` : undefined,
    'aria-invalid': error ? true : undefined,
  } as const
  return (
    <div
      className={cx(
        inline ? 'grid grid-cols-[1fr_auto] items-center gap-x-3' : 'flex flex-col',
        aside && 'relative',
        className,
      )}
    >
      <label
        id={aria['aria-labelledby']}
        htmlFor={id}
        className={cx('min-w-0 text-secondary text-sm', inline ? 'py-1.5' : 'mb-1 font-medium')}
      >
        {label}
      </label>
      {aside && <span className="absolute top-0 right-0 text-muted text-xs tabular-nums">{aside}</span>}
      <FieldContext value={aria}>{children}</FieldContext>
      {note && (
        <p
          id={aria['aria-describedby']}
          className={cx(
            'col-span-full text-xs',
            inline ? '-mt-1 pb-1' : 'mt-1',
            error ? 'text-rose-fg' : 'text-muted',
          )}
        >
          {note}
        </p>
      )}
    </div>
  )
}
