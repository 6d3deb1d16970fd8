/** The label of blank cells, which a filter lists to select them. */
export const BLANK_LABEL = '(Blank)'

const OTHER_LABEL = 'Other'
const ALL_OTHERS_LABEL = 'All others'

/** The label for everything beyond the first few categories, which no category of the data may share. */
export const nameRest = (isCategory: (label: string) => boolean): string =>
  isCategory(OTHER_LABEL) ? ALL_OTHERS_LABEL : OTHER_LABEL

export const canNameRest = (label: string): boolean => label === OTHER_LABEL || label === ALL_OTHERS_LABEL
