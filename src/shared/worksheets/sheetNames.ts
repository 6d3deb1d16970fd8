const MAX_LENGTH = 31
const LAST_SUFFIX = 999
/** Excel keeps this name for itself, and takes a file with such a sheet for damaged. */
const RESERVED = 'History'

export const isSameSheetName = (a: string, b: string): boolean => a.toLowerCase() === b.toLowerCase()

/** A name that spreadsheet files accept and that none of the other sheets has. */
export const sanitizeSheetName = (wanted: string, existingNames: readonly string[] = []): string => {
  const cleaned =
    wanted
      .replace(/[\\/?*[\]:\s]+/g, ' ')
      .trim()
      .replace(/^'+|'+$/g, '') || 'Sheet1'
  // A quote at the end, which the cut may have put there, would spoil a workbook's file.
  const name = cleaned.length > MAX_LENGTH ? cleaned.slice(0, MAX_LENGTH).replace(/[\s']+$/, '') : cleaned
  const isFree = (candidate: string) =>
    ![RESERVED, ...existingNames].some((taken) => isSameSheetName(taken, candidate))
  if (isFree(name)) return name
  for (let count = 2; count <= LAST_SUFFIX; count++) {
    const tag = ` (${count})`
    const candidate = name.slice(0, MAX_LENGTH - tag.length).trimEnd() + tag
    if (isFree(candidate)) return candidate
  }
  return `${name.slice(0, 25)}_${Date.now() % 10_000}`
}
