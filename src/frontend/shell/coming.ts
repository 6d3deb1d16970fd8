import type { WorkbenchView } from '@/shared/roles/workspaceParts'

type Part = WorkbenchView | 'projects' | 'samples' | 'exports' | 'assistant'

/** What the next versions bring. The frame shows no way to it until it is gone from here. */
const coming: readonly Part[] = ['projects', 'samples', 'assistant']

export const isHere = (part: Part) => !coming.includes(part)
