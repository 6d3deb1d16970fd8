/** A title as the name of a file, on any system. */
export const toSafeFileBase = (title: string): string => title.replace(/[^\w-]+/g, '_')
