const keyOf = (name: string) => name.trim().toLowerCase()

/** Sources tell names apart neither by case nor by blanks around them. */
export const isNameTaken = (name: string, others: readonly { name: string }[]): boolean =>
  keyOf(name) !== '' && others.some((other) => keyOf(other.name) === keyOf(name))
