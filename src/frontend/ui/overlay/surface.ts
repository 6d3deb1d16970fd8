/** The look of everything that floats. Layers lie inside the page, so the text styles are set anew. */
export const surface = [
  'pointer-events-auto cursor-default border border-hairline bg-surface shadow-float outline-none dark:bg-surface-hover',
  // The dark background is lighter here and would hide the faintest lines.
  'dark:[--border-subtle:var(--border-hairline)]',
  'whitespace-normal text-left font-normal text-base text-strong normal-case tracking-normal',
].join(' ')
