import type { ComponentType, Ref } from 'react'
import type { ChosenLegend } from '@/frontend/insights/charts/legendChoice'
import type { VisualExportHandle } from '@/frontend/insights/charts/visualExportHandle'
import type { VisualMotion } from '@/frontend/insights/motion/entrance'
import type { Icon } from '@/frontend/ui/icon'
import type { RowValues } from '@/shared/data/cellValue'
import type { FlatExportDataset } from '@/shared/exports/insightExport'
import type { ChartColorConfig } from '@/shared/insights/colorConfig'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import type { ScorecardSources } from '@/shared/insights/engine/scorecard/sourcePlan'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type { EditOptions, StudioPatch, VisualPatch, VisualSettings } from './visualPatch'

/** How a kind of visual is known in lists and on tabs. */
export interface VisualSign {
  label: string
  icon: Icon
  tone: 'sky' | 'mint' | 'amber' | 'warm' | 'accent'
}

/** All that the program knows of one kind of visual. Its views are fetched when they are first drawn. */
export interface Visual extends VisualSign {
  View: ComponentType<VisualProps>
  /** Its part of the style pane. */
  Style: ComponentType<StyleProps>
  /** Absent: "Style". */
  styleHeading?: string
  /** Shelves and settings in the shape that it needs, when the user switches to it. */
  adapt?: (settings: VisualSettings, context: VisualContext) => Partial<VisualSettings>
  /** For a kind that is chosen before its source, and stays when another source is opened. */
  starter?: VisualStarter
}

export interface VisualContext {
  classifiedFields: ClassifiedField[]
  streetBasemapEnabled: boolean
}

export interface VisualStarter {
  blankName: string
  /** Follows the source's name in the name of the insight. */
  nameSuffix: string
  blank: () => Partial<VisualSettings>
  /** Its settings for the first rows, from the shelves of the chart that fits them best. */
  fromFirstRows: (settings: VisualSettings, context: VisualContext) => Partial<VisualSettings>
}

/** What every host hands a visual: the studio, a tile, an enlarged tile, the wallboard. A visual reads no store. */
export interface VisualProps {
  /** An insight or a tile, as stored. A visual completes its own settings with their defaults. */
  settings: VisualSettings
  rows: RowValues[]
  /** For a tile, these include the cross-filters that it follows. */
  filters: InsightFilter[]
  classifiedFields: ClassifiedField[]
  title: string
  /** What a tile is filtered by. A key figure tells it itself, as its tile has no head. */
  scope?: string
  /** The key for what is saved outside the settings, such as the visible part of a map. */
  storageKey: string
  onChange: (patch: VisualPatch, options?: EditOptions) => void
  legend: ChosenLegend
  /** Opens the export dialog for a table that the visual has made. */
  onExportData?: (table: FlatExportDataset, tableName: string) => void
  ref?: Ref<VisualExportHandle>

  compactTile?: boolean
  presentationMode?: boolean
  /** Lets a picture behind the visual show through. */
  transparentBackground?: boolean
  /** Absent: the visual plays its own entrance. */
  motion?: VisualMotion
  streetBasemap?: StreetBasemapSwitch

  /** Only on a dashboard. */
  crossFiltering?: CrossFiltering
  onRequestExpand?: () => void
  /** In the studio. Elsewhere a change of what is in view, such as an open branch, leaves nothing to save. */
  editing?: VisualEditing
  scorecard?: ScorecardHost
}

/** What a scorecard needs beside its rows. A control whose callback is missing isn't shown. */
export interface ScorecardHost {
  sources: ScorecardSources
  isLoading?: boolean
  /** A row limit has cut the rows. */
  rowsTruncated?: boolean
  onDrillMetric?: (metric: ScorecardMetricResult) => void
  /** Asks for all sources anew. */
  onRetrySource?: () => void
  onAddMetric?: () => void
  onEditMetric?: (metric: ScorecardMetric) => void
  onOpenQueryBuilder?: () => void
  onBindSingleQuery?: () => void
  onViewSourceSql?: (metric: ScorecardMetricResult) => void
}

export interface StreetBasemapSwitch {
  isEnabled: boolean
  /** The host may ask the user first. */
  onRequest: (isEnabled: boolean) => void
}

interface CrossFiltering {
  sourceTileId: string
  /** Whether a click on its marks filters the other tiles. */
  isSource: boolean
  /** Its own selection; for a scorecard that follows the other tiles, theirs too. */
  crossFilters: CrossFilter[]
  onCrossFilter: (selection: CrossFilter) => void
}

export interface VisualEditing {
  onQuickAddField: (field: ClassifiedField) => void
  onAutoBuild: () => void
  onReport: (report: VisualReport) => void
}

/** What a visual has found in its rows, so that the style pane needn't compute its choices again. */
export interface VisualReport {
  /** What is coloured one by one. */
  colorNames?: string[]
  /** With the colours that filters leave them. */
  colorConfig?: ChartColorConfig
  /** Newest first. */
  calendarAvailableYears?: number[]
}

export interface StyleProps extends Pick<VisualProps, 'settings' | 'streetBasemap'> {
  onChange: (patch: StudioPatch) => void
  report: VisualReport
  onOpenScorecardQueryBuilder?: () => void
}
