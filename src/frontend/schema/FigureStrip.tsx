export interface Figure {
  label: string
  value: string
  /** What the value is made of. */
  subLabel?: string
  /** The exact value, where the shown one is rounded. */
  title?: string | undefined
}

/** What an object holds, side by side; in a narrow view two by two. */
export const FigureStrip = ({ figures }: { figures: readonly Figure[] }) => (
  <div className="@container shrink-0">
    <dl className="grid grid-cols-2 gap-px overflow-hidden rounded-xl border border-line bg-line shadow-low @xl:grid-flow-col @xl:auto-cols-fr @xl:grid-cols-none">
      {figures.map(({ label, value, subLabel, title }) => (
        <div key={label} title={title} className="min-w-0 bg-surface px-4 py-2.5">
          <dt className="truncate text-secondary text-sm">{label}</dt>
          <dd className="select-text truncate font-semibold text-xl tabular-nums tracking-tight">{value}</dd>
          {subLabel && <dd className="truncate text-muted text-xs">{subLabel}</dd>}
        </div>
      ))}
    </dl>
  </div>
)
