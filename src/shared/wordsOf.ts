/** For lists of words that are too long to quote one by one. */
export const wordsOf = (text: string): string[] => text.trim().split(/\s+/)
