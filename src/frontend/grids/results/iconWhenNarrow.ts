/** So that the toolbar keeps to one line when a filter adds what it has to say. */
export const iconWhenNarrow = '@max-[1240px]:[&>span]:sr-only'
