const base = [
  'rounded-md border text-strong transition-[border-color,outline-color,background-color]',
  'outline-3 outline-transparent focus:border-accent focus:outline-accent/20 focus-visible:outline-offset-0',
  'aria-invalid:border-rose-fg aria-invalid:focus:outline-rose-fg/20',
  'disabled:pointer-events-none disabled:opacity-45 text-ellipsis',
].join(' ')

/**
 * The look of everything that holds a value in a box: text fields, and what opens a list.
 * Height, padding and text size are the control's own. The quiet one sits on the shell, as the sidebar's search does.
 */
export const textBox = {
  /** A title or a cell: text in the colour and weight of its place, until the pointer or the focus comes. */
  inline:
    'rounded-sm border border-transparent outline-none transition-colors hover:border-hairline focus:border-accent focus:bg-surface aria-invalid:border-rose-fg',
  standard: `${base} border-edge bg-surface hover:border-muted not-[button]:read-only:bg-subtle`,
  quiet: `${base} border-transparent bg-surface/55 forced-colors:border-edge hover:bg-surface/80 focus:bg-surface`,
}
