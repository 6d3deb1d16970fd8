/** What everything that floats has in common. Layers lie in the page where they are used, so the text starts afresh. */
export const surface = [
  'pointer-events-auto cursor-default border border-hairline bg-surface shadow-float outline-none dark:bg-surface-hover',
  // The dark ground is raised here, and would swallow the faintest lines.
  'dark:[--border-subtle:var(--border-hairline)]',
  'whitespace-normal text-left font-normal text-base text-strong normal-case tracking-normal',
].join(' ')
