const COPY_SUFFIX = /\s+\(copy(?:\s+\d+)?\)$/i

/** The first free one of "Sales (Copy)", "Sales (Copy 2)" and so on. */
export const findCopyName = (name: string, takenNames: string[]): string => {
  const taken = new Set(takenNames.map((taken) => taken.trim().toLowerCase()))
  const base = name.replace(COPY_SUFFIX, '').trim() || 'Connection'
  let candidate = `${base} (Copy)`
  for (let count = 2; taken.has(candidate.toLowerCase()); count++) candidate = `${base} (Copy ${count})`
  return candidate
}
