import { useEffect } from 'react'
import type { SidebarJumpTarget } from '@/frontend/common/sidebarJumpTarget'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { expandSections, setFilter, useExplorerStore } from './explorerStore'
import type { SectionKey } from './sections'

/** The frame goes on passing its last target, also to an explorer that is built anew. */
let lastHandledSeq = 0

const ROUTINES = ['procedures', 'functions', 'triggers'] as const

const show = (sectionToShow: SectionKey, sections: readonly SectionKey[]) => {
  expandSections(...sections)
  useExplorerStore.setState({ sectionToShow })
}

/** Opens the section that was asked for and lets the list show it. */
export const useSectionJump = (target: SidebarJumpTarget | null): void => {
  useEffect(() => {
    if (!target || target.seq === lastHandledSeq) return
    lastHandledSeq = target.seq
    setFilter('')
    if (target.section === 'routines') {
      const { catalog } = useWorkbenchStore.getState()
      const filled = ROUTINES.filter((section) => catalog?.[section].length)
      show('procedures', filled.length > 0 ? filled : ['procedures'])
    } else {
      show(target.section, [target.section])
    }
  }, [target])
}
