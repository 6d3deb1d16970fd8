export interface Figure {
  label: string
  value: string
  /** What the value is made of. */
  detail?: string
  /** The exact value, where the shown one is rounded. */
  title?: string | undefined
}

/** What an object holds, side by side. */
export const FigureStrip = ({ figures }: { figures: readonly Figure[] }) => (
  <dl className="grid shrink-0 auto-cols-fr grid-flow-col divide-x divide-line rounded-xl border border-line shadow-low">
    {figures.map(({ label, value, detail, title }) => (
      <div key={label} title={title} className="min-w-0 px-4 py-2.5">
        <dt className="truncate text-secondary text-sm">{label}</dt>
        <dd className="select-text truncate font-semibold text-xl tabular-nums tracking-tight">{value}</dd>
        {detail && <dd className="truncate text-muted text-xs">{detail}</dd>}
      </div>
    ))}
  </dl>
)
