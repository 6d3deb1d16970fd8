import { create } from 'zustand'
import type { ExplorerMenu } from '@/frontend/common/explorerMenu'
import { type ExpandedSectionMap, loadExpandedSections, saveExpandedSections } from './expandedSections'
import type { SectionKey } from './sections'

/** The saved item whose new name is being asked for. */
export interface RenameDraft {
  kind: 'savedQuery' | 'insight' | 'worksheet'
  id: string
  name: string
}

interface ExplorerState {
  /** As typed. */
  filter: string
  /** The row that was clicked last, with either button. */
  selectedItemKey: string | null
  contextMenu: ExplorerMenu | null
  renaming: RenameDraft | null
  expandedSections: ExpandedSectionMap
  /** Asked for from outside; the list scrolls to it once. */
  sectionToShow: SectionKey | null
}

const startState = (): ExplorerState => ({
  filter: '',
  selectedItemKey: null,
  contextMenu: null,
  renaming: null,
  expandedSections: loadExpandedSections(),
  sectionToShow: null,
})

/** What the rows, the menus and the dialogs of the explorer share. */
export const useExplorerStore = create<ExplorerState>(startState)

/** Each time the explorer is shown it begins anew. */
export const restartExplorer = (): void => useExplorerStore.setState(startState())

const setExpanded = (sections: readonly SectionKey[], expanded: boolean) => {
  const { expandedSections } = useExplorerStore.getState()
  if (sections.every((section) => expandedSections[section] === expanded)) return
  const changed = { ...expandedSections }
  for (const section of sections) changed[section] = expanded
  saveExpandedSections(changed)
  useExplorerStore.setState({ expandedSections: changed })
}

export const expandSections = (...sections: SectionKey[]): void => setExpanded(sections, true)

export const toggleSection = (section: SectionKey): void =>
  setExpanded([section], !useExplorerStore.getState().expandedSections[section])

export const startRename = (
  kind: RenameDraft['kind'],
  { id, name }: Pick<RenameDraft, 'id' | 'name'>,
): void => useExplorerStore.setState({ renaming: { kind, id, name } })

export const setFilter = (filter: string): void => useExplorerStore.setState({ filter })
export const closeMenu = (): void => useExplorerStore.setState({ contextMenu: null })
export const closeRename = (): void => useExplorerStore.setState({ renaming: null })
