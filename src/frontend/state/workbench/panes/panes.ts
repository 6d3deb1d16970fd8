/*
 * Loads and saves the layout of the panes as preferences, with a separate preference for each
 * view. What is stored is treated as unknown data and checked member by member, so one bad value
 * falls back alone and its neighbours survive. The functions that save a pane record pick out its
 * members by name, so a caller can hand over a larger state object without storing the rest of it.
 */
import { readPreference, writePreference } from '@/frontend/shell/preferences'
import { clamp } from '@/shared/clamp'
import { isRecord } from '@/shared/isRecord'
import { booleanOr, readMembers } from '@/shared/storedValues'

/**
 * Whatever isn't a record is replaced by an empty one. Callers can then destructure without a
 * check, and each missing member takes its default.
 */
const storedRecord = (preference: string): Record<string, unknown> => {
  const stored = readPreference(preference)
  return isRecord(stored) ? stored : {}
}

/** The sidebar and the assistant's drawer. */
export interface WorkbenchPanes {
  sidebarCollapsed: boolean
  aiDrawerOpen: boolean
}

export const loadWorkbenchPanesState = (): WorkbenchPanes => {
  const { sidebarCollapsed, aiDrawerOpen } = storedRecord('workbenchPanes')
  return {
    sidebarCollapsed: booleanOr(sidebarCollapsed, false),
    aiDrawerOpen: booleanOr(aiDrawerOpen, false),
  }
}

export const saveWorkbenchPanesState = ({ sidebarCollapsed, aiDrawerOpen }: WorkbenchPanes): void =>
  writePreference('workbenchPanes', { sidebarCollapsed, aiDrawerOpen })

/** The fields and the visuals beside an insight. */
export interface InsightsPanes {
  fields: boolean
  showMe: boolean
}

/**
 * With nothing stored both panes count as shown, so it takes a stored false to hide one.
 */
export const loadInsightsPanesState = (): InsightsPanes => {
  const { fields, showMe } = storedRecord('insightsPanes')
  return { fields: booleanOr(fields, true), showMe: booleanOr(showMe, true) }
}

export const saveInsightsPanesState = ({ fields, showMe }: InsightsPanes): void =>
  writePreference('insightsPanes', { fields, showMe })

/** By group of the fields pane: true when it is folded. */
type InsightsFieldsGroups = Record<string, boolean>

/**
 * The group names aren't known here, so the members are checked by value alone. One that isn't a
 * boolean yields null, so a text such as "yes" doesn't count as folded.
 */
export const loadInsightsFieldsGroupsState = (): InsightsFieldsGroups =>
  readMembers(readPreference('insightsFieldsGroups'), (folded) =>
    typeof folded === 'boolean' ? folded : null,
  )

export const saveInsightsFieldsGroupsState = (groups: InsightsFieldsGroups): void =>
  writePreference('insightsFieldsGroups', groups)

interface WizardPanes {
  inlineResultsCollapsed: boolean
  /** In px; null: the view finds the height itself. */
  canvasPaneHeight: number | null
}

const WIZARD_CANVAS_MIN_HEIGHT = 160
const WIZARD_CANVAS_MAX_HEIGHT = 1200

/**
 * Rounds first and clamps then: 300.6 gives 301, and 5000 gives 1200. NaN and the infinities are
 * numbers to typeof, hence the second check; they give null like any other unusable value.
 */
const sanitizeWizardCanvasHeight = (height: unknown): number | null =>
  typeof height === 'number' && Number.isFinite(height)
    ? clamp(Math.round(height), WIZARD_CANVAS_MIN_HEIGHT, WIZARD_CANVAS_MAX_HEIGHT)
    : null

export const loadWizardPanesState = (): WizardPanes => {
  const { inlineResultsCollapsed, canvasPaneHeight } = storedRecord('wizardPanes')
  return {
    inlineResultsCollapsed: booleanOr(inlineResultsCollapsed, false),
    canvasPaneHeight: sanitizeWizardCanvasHeight(canvasPaneHeight),
  }
}

/**
 * The height passes the same check as in loading, so 2000 is stored as 1200, and null stays null.
 */
export const saveWizardPanesState = ({ inlineResultsCollapsed, canvasPaneHeight }: WizardPanes): void =>
  writePreference('wizardPanes', {
    inlineResultsCollapsed,
    canvasPaneHeight: sanitizeWizardCanvasHeight(canvasPaneHeight),
  })
