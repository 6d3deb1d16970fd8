import { JsonFile } from './jsonFile'

/** A file that holds one list. Its entries are taken as they stand. */
export const jsonList = <T>(name: string): JsonFile<T[]> =>
  new JsonFile<T[]>(name, { empty: () => [], parse: (json) => (Array.isArray(json) ? json : null) })
