const MAX_LENGTH = 31
const LAST_SUFFIX = 999
/** Excel keeps this name for itself, and takes a file with such a sheet for damaged. */
const RESERVED = 'History'

export const isSameSheetName = (a: string, b: string): boolean => a.toLowerCase() === b.toLowerCase()

/** Leaves no half of an emoji at the end, and no quote, which would spoil a workbook's file. */
const cutName = (name: string, length: number): string =>
  name.length > length ? name.slice(0, length).replace(/[\s'\uD800-\uDBFF]+$/, '') : name

/** A name that spreadsheet files accept and that none of the other sheets has. */
export const sanitizeSheetName = (wanted: string, existingNames: readonly string[] = []): string => {
  const cleaned = wanted
    .replace(/[\\/?*[\]:\s]+/g, ' ')
    .trim()
    .replace(/^'+|'+$/g, '')
  const name = cutName(cleaned || 'Sheet1', MAX_LENGTH)
  const isFree = (candidate: string) =>
    ![RESERVED, ...existingNames].some((taken) => isSameSheetName(taken, candidate))
  if (isFree(name)) return name
  for (let count = 2; count <= LAST_SUFFIX; count++) {
    const tag = ` (${count})`
    const candidate = cutName(name, MAX_LENGTH - tag.length) + tag
    if (isFree(candidate)) return candidate
  }
  return `${name.slice(0, 25)}_${Date.now() % 10_000}`
}
