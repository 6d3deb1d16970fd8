const names = new Intl.Collator(undefined, { sensitivity: 'base' })

/** As a reader expects it: without regard to case and accents. */
export const compareNames = (a: string, b: string): number => names.compare(a, b)
