/** What a result calls a column without a name. The statement itself doesn't know it. */
export const nameByPlace = (index: number): string => `column_${index + 1}`

/**
 * The names of a result's columns, made unique in their order: id, id, id gives id, id_2, id_3.
 * `keyOf` says which names count as the same, for sources that ignore letter case.
 */
export const disambiguateColumnNames = (
  rawNames: readonly string[],
  keyOf: (name: string) => string = (name) => name,
): string[] => {
  const lastNumbers = new Map<string, number>()
  return rawNames.map((rawName, index) => {
    const base = rawName.trim() ? rawName : nameByPlace(index)
    const lastNumber = lastNumbers.get(keyOf(base))
    if (lastNumber === undefined) {
      lastNumbers.set(keyOf(base), 1)
      return base
    }
    let number = lastNumber + 1
    while (lastNumbers.has(keyOf(`${base}_${number}`))) number += 1
    const name = `${base}_${number}`
    lastNumbers.set(keyOf(base), number)
    lastNumbers.set(keyOf(name), 1)
    return name
  })
}
