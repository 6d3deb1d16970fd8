/** The nearest number with so many decimals; half a step goes away from zero. */
export const roundTo = (value: number, decimals: number): number => Number(value.toFixed(decimals))

/** The entry that a count without end arrives at. */
export const pickInTurn = <T>(list: readonly T[], count: number): T => {
  const entry = list[count % list.length]
  if (entry === undefined) throw new Error('There is nothing to pick from.')
  return entry
}

const MS_PER_DAY = 86_400_000

/** Days are written as YYYY-MM-DD. */
export const deterministicDate = (start: string, days: number): string =>
  new Date(Date.parse(start) + days * MS_PER_DAY).toISOString().slice(0, 10)

/** A number from -amplitude to +amplitude that looks random and is the same for a seed on every machine. */
export const deterministicJitter = (seed: number, amplitude: number): number => {
  const noise = Math.sin(seed * 12.9898 + 78.233) * 43758.5453
  return roundTo(((noise - Math.floor(noise)) * 2 - 1) * amplitude, 4)
}
