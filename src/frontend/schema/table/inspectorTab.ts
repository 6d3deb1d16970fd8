import { create } from 'zustand'

export type InspectorTab = 'columns' | 'indexes' | 'ddl'

/** The part of a table that its page shows. Chosen before the page opens, it opens with that part. */
export const useInspectorTab = create(() => ({ tab: 'columns' as InspectorTab }))

export const showInspectorTab = (tab: InspectorTab): void => useInspectorTab.setState({ tab })
