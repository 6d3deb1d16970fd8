/** The last part of a path of any system; empty when the path ends in a separator. */
export const fileNameOf = (path: string): string => path.split(/[/\\]/).at(-1) ?? ''
