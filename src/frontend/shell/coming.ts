import type { WorkbenchView } from '@/shared/roles/workspaceParts'

type Part = WorkbenchView | 'projects' | 'exports'

/** What the next versions bring. The frame shows no way to it until it is gone from here. */
const coming: readonly Part[] = ['projects']

export const isHere = (part: Part) => !coming.includes(part)
