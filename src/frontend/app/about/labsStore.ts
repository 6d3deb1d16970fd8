/*
 * Holds the opt-in choices for the experiments, both in a store and in the saved preferences.
 * Saved data is normalized once, when the store is created, and each later change is written out
 * and then set in memory by the same function. Whether an experiment counts as on depends on the
 * master switch and its own flag together.
 */
import { create } from 'zustand'
import { readPreference, writePreference } from '@/frontend/shell/preferences'
import { isRecord } from '@/shared/isRecord'

const NAME = 'labs'

/** Until a tool is there, its switch promises nothing. */
export const LAB_EXPERIMENTS = [
  {
    id: 'schemaResultDiff',
    title: 'Schema & Result Diff',
    description: 'Compare two table schemas or saved query result snapshots side-by-side locally.',
    badge: 'Preview',
    isAvailable: false,
  },
  {
    id: 'localScheduledExports',
    title: 'Local Scheduled Exports',
    description:
      'Refresh saved queries and export local CSV or Excel snapshots on a recurring timer while open.',
    badge: 'Experimental',
    isAvailable: false,
  },
  {
    id: 'compactQueryTrace',
    title: 'Compact Query Execution Trace',
    description: 'Display inline per-batch timing and row-throughput badges inside the SQL Editor footer.',
    badge: 'Preview',
    isAvailable: false,
  },
] as const

/**
 * Derived from the list, so a new entry there extends the ids that flags and setters accept.
 */
type LabExperimentId = (typeof LAB_EXPERIMENTS)[number]['id']

interface LabsPreferences {
  /** Off, it pauses the experiments without forgetting which were on. */
  masterEnabled: boolean
  /**
   * An id that is missing here counts as off, like one set to false.
   */
  flags: Partial<Record<LabExperimentId, boolean>>
}

/**
 * Accepts anything, including null or a value of the wrong shape. The master switch must be
 * exactly true, so the string "true" gives false. Flags with an unknown id or a value that is no
 * boolean are dropped, and they vanish from storage with the next write.
 */
export const normalizeLabsPreferences = (raw: unknown): LabsPreferences => {
  const { masterEnabled, flags } = isRecord(raw) ? raw : {}
  const known = Object.entries(isRecord(flags) ? flags : {}).filter(
    ([key, value]) => typeof value === 'boolean' && LAB_EXPERIMENTS.some(({ id }) => id === key),
  )
  return { masterEnabled: masterEnabled === true, flags: Object.fromEntries(known) }
}

export const isLabFeatureEnabled = (
  { masterEnabled, flags }: LabsPreferences,
  id: LabExperimentId,
): boolean => masterEnabled && flags[id] === true

interface LabsState extends LabsPreferences {
  setMasterEnabled: (enabled: boolean) => void
  setFlag: (id: LabExperimentId, enabled: boolean) => void
  resetLabs: () => void
}

export const useLabsStore = create<LabsState>((set, get) => {
  // Only the two preference fields are written, so the setters stay out of storage. The store
  // merges them at the top level: the setters survive, but flags are replaced as a whole, which is
  // why setFlag copies the existing ones and a reset can pass an empty object.
  const keep = (preferences: LabsPreferences) => {
    writePreference(NAME, preferences)
    set(preferences)
  }
  return {
    ...normalizeLabsPreferences(readPreference(NAME)),
    setMasterEnabled: (masterEnabled) => keep({ masterEnabled, flags: get().flags }),
    setFlag: (id, enabled) =>
      keep({ masterEnabled: get().masterEnabled, flags: { ...get().flags, [id]: enabled } }),
    resetLabs: () => keep({ masterEnabled: false, flags: {} }),
  }
})
