export type InspectorTab = 'columns' | 'indexes' | 'ddl'

let firstTab: InspectorTab = 'columns'

export const getFirstTab = (): InspectorTab => firstTab

/** The next table's page opens with that part. */
export const setFirstTab = (tab: InspectorTab): void => {
  firstTab = tab
}
