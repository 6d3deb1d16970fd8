import { useEffect } from 'react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { expandSections, setFilter, useExplorerStore } from './explorerStore'
import type { SectionKey } from './sections'
import type { SidebarJumpTarget } from './sidebarJumpTarget'

/** The frame goes on passing its last target, also to an explorer that is built anew. */
let lastHandledSeq = 0

const ROUTINES = ['procedures', 'functions', 'triggers'] as const

/** Opens the section that was asked for and lets the list show it. */
export const useSectionJump = (target: SidebarJumpTarget | null): void => {
  useEffect(() => {
    if (!target || target.seq === lastHandledSeq) return
    lastHandledSeq = target.seq
    const { catalog } = useWorkbenchStore.getState()
    const filled = ROUTINES.filter((section) => catalog?.[section].length)
    const sections: readonly SectionKey[] =
      target.section !== 'routines' ? [target.section] : filled.length > 0 ? filled : ['procedures']
    setFilter('')
    expandSections(...sections)
    useExplorerStore.setState({
      sectionToShow: target.section === 'routines' ? 'procedures' : target.section,
    })
  }, [target])
}
