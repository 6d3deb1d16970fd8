/** A name alone can't be switched off, as nothing would be left, and is on even if it was off beside others. */
export const nameInLegend = (names: string[]) => ({
  data: names,
  selectedMode: names.length > 1,
  ...(names.length === 1 && { selected: Object.fromEntries(names.map((name) => [name, true])) }),
})
