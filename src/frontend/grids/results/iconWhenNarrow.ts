/** So that the toolbar keeps to one line when a filter adds what it has to say. */
export const iconWhenNarrow = '@max-[1300px]:[&>span]:sr-only'

/** The way to a chart keeps its name in a common window. */
export const iconWhenSmall = '@max-[1100px]:[&>span]:sr-only'

/** The last words to go: the toolbar must leave room for rows. */
export const iconWhenTiny = '@max-[660px]:[&>span]:sr-only'
