/*
 * A fixed lookup table of welcome texts by workspace role, each with a short cue, a posture label
 * and its tone, and longer summaries.
 */
import type { Tone } from '@/frontend/ui/tone'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'

interface WelcomeRoleCopy {
  cue: string
  postureLabel: string
  postureTone: Tone
  description: string
  step2Summary: string
}

/**
 * Record over WorkspaceRole makes the type checker ask for an entry per role, so a role added to
 * that type needs its texts here before the code compiles, and a lookup by role needs no fallback.
 */
export const WELCOME_ROLE_COPY: Record<WorkspaceRole, WelcomeRoleCopy> = {
  dba: {
    cue: 'Schema, Indexes & DDL',
    postureLabel: 'Admin & Schema Focus',
    postureTone: 'mint',
    description: 'Table & Index Designer, Schema Health advisories, and right-click 5-dialect DDL scripts.',
    step2Summary: 'Database Objects, Schema Health, Table & Index Designer & 5-dialect DDL ready.',
  },
  developer: {
    cue: 'SQL, Wizard & Visuals',
    postureLabel: 'Full Workbench',
    postureTone: 'sky',
    description: 'SQL Editor, Visual Brackwell, Inline Cell Editing, Vuzuveru, Worksheets & Schema-Only AI.',
    step2Summary: 'SQL Editor, Visual Brackwell, Vuzuveru, Worksheets & Table/Index Designer ready.',
  },
  analyst: {
    cue: 'Charts, Queries & Reads',
    postureLabel: 'Safe Read-Only Mode',
    postureTone: 'amber',
    description: 'Executive Dashboards, Formula Worksheets, Visual Joins & safe read-only data exploration.',
    step2Summary: 'Executive Dashboards, Vuzuveru, Formula Worksheets & Visual Joins in safe read-only mode.',
  },
}
