/*
 * Turns rows into a tree, the tree into a layout, and draws it in a form that suits the tile: a
 * cascade when small, otherwise a path bar above a stage, or the empty state when nothing is set
 * up. The drawing parts share one `scene` with the tree, config, colours and callbacks. Their
 * actions come back to `onAction`, which sends a settings patch to the owner and a path to
 * cross-filtering, and the changed settings lead to the next tree. Which levels show all their
 * members is kept here as local state, outside the settings.
 */
import { useImperativeHandle, useMemo, useState } from 'react'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import { OWN_MOTION, useEntrance } from '@/frontend/insights/motion/entrance'
import { rasterizeSvgToPngDataUrl } from '@/frontend/insights/visuals/rasterizeSvg'
import { useSizeTier } from '@/frontend/insights/visuals/useSizeTier'
import type { VisualProps } from '@/frontend/insights/visuals/visual'
import { normalizeDecompConfig } from '@/shared/insights/configs/normalizeDecompConfig'
import type { DecompPathStep } from '@/shared/insights/decompConfig'
import { buildDecompTree } from '@/shared/insights/engine/decomp/buildDecompTree'
import { computeDecompLayout } from '@/shared/insights/engine/decomp/computeDecompLayout'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { PathBar } from './canvas/PathBar'
import { Stage } from './canvas/Stage'
import { fitScale, useStageView } from './canvas/useStageView'
import { DecompCascade } from './DecompCascade'
import { DecompEmptyState } from './DecompEmptyState'
import { type DecompAction, pathTo, pathToCrossFilter, resolveDecompAction } from './decompActions'
import type { DecompScene } from './decompScene'
import { buildDecompSvgMarkup } from './export/decompSvg'
import { buildDecompFlatExportDataset, buildDecompSummaryTable } from './export/decompTables'
import { resolveDecompColors } from './nodeColors'

const TIER_LIMITS = { medium: 380, wide: 620 }
/** The path bar, and a scroll bar under the stage. */
const FRAME_HEIGHT = 48
const LEAST_STAGE_HEIGHT = 160
/**
 * One shared empty set. Setting it again when it is already the state changes nothing for React,
 * so a reset doesn't rebuild the tree without need.
 */
const NONE: ReadonlySet<number> = new Set()

/** Why a number is what it is: a measure broken down along one path of members, level by level. */
export const DecompTreeVisual = (props: VisualProps) => {
  const {
    settings,
    rows,
    filters,
    classifiedFields,
    compactTile,
    crossFiltering,
    onChange,
    onRequestExpand,
  } = props
  const { y, colorConfig } = settings.encoding
  const resolvedTitle = props.title.trim()
  const { ref, tier: tileMode, width, height } = useSizeTier(compactTile, TIER_LIMITS)
  const entrance = useEntrance(props.motion ?? OWN_MOTION)
  const theme = useChartTheme()
  // Positions of the levels whose "Other" card has been opened. The tree is built from this set,
  // so a change must bring a new set and not alter the old one.
  const [expandedOtherLevels, setExpandedOtherLevels] = useState(NONE)

  // Keeps the same object until the settings change. The tree's memo compares `config` by
  // identity, so a fresh object on each render would rebuild the tree every time.
  const config = useMemo(() => normalizeDecompConfig(settings.decompConfig), [settings.decompConfig])
  const preFilteredRows = useMemo(() => filterRows(rows, filters), [rows, filters])
  const tree = useMemo(
    () =>
      buildDecompTree({
        rows: preFilteredRows,
        encoding: { y },
        config,
        expandedOtherLevels,
        classifiedFields,
      }),
    [preFilteredRows, y, config, expandedOtherLevels, classifiedFields],
  )
  // The medium and wide tiers override the density the user chose. The remaining tiers keep it.
  const effectiveDensity =
    tileMode === 'medium' ? 'tileMedium' : tileMode === 'wide' ? 'compact' : config.density
  // A first layout without a viewport height, needed just to find the scale. The second layout
  // below depends on that scale, so the order can't be turned round.
  const fittedScale = fitScale(width, computeDecompLayout(tree, { density: effectiveDensity }))
  // Converts screen pixels into layout units. A height of 448 leaves 400 for the stage, which at a
  // scale of 0.5 is 800 units. The lower limit keeps the height usable in a very low tile or
  // before the tile has been measured.
  const stageViewportHeight = Math.max(LEAST_STAGE_HEIGHT, height - FRAME_HEIGHT) / fittedScale
  const layout = useMemo(
    () =>
      computeDecompLayout(tree, {
        density: effectiveDensity,
        viewportHeight: stageViewportHeight,
        keepsPathInView: true,
      }),
    [tree, effectiveDensity, stageViewportHeight],
  )
  const view = useStageView(layout, { autoPan: config.autoPan, fittedScale })
  const colors = resolveDecompColors(config.colorMode, theme, colorConfig)

  // An empty set is handed back as it is, so React sees no change. Otherwise the kept positions go
  // into a new set.
  const keepExpanded = (isKept: (levelIndex: number) => boolean) =>
    setExpandedOtherLevels((levels) => (levels.size === 0 ? levels : new Set([...levels].filter(isKept))))
  const handleResetView = () => {
    setExpandedOtherLevels(NONE)
    view.reset()
  }
  // Other tiles are told of the path only when this tile is a source of cross-filtering.
  const emitPathChange = (path: DecompPathStep[]) => {
    if (crossFiltering?.isSource)
      crossFiltering.onCrossFilter(pathToCrossFilter(path, crossFiltering.sourceTileId))
  }
  // The patch and the path are both worked out from the config and tree of the current render,
  // before anything changes. Only an edit in the editor marks the work as dirty. Choosing the root
  // also pans back to the left edge.
  const onAction = (action: DecompAction) => {
    const { patch, path } = resolveDecompAction(config, tree, action)
    if (patch) onChange({ decompConfig: patch }, { markDirty: props.editing !== undefined })
    if (path) emitPathChange(path)
    if (action.kind === 'select' && action.node === tree.root) view.smoothPanToLeft(0)
    // The set holds positions, not dimensions, so the closed level and those after it are
    // forgotten: with 1 and 3 open, closing 2 keeps just 1.
    if (action.kind === 'close') keepExpanded((levelIndex) => levelIndex < action.levelIndex)
    if (action.kind === 'reset') handleResetView()
  }
  const scene: DecompScene = {
    tree,
    config,
    colors,
    classifiedFields,
    isCompactCard: effectiveDensity !== 'comfortable',
    onAction,
    // Opening a level copies the set before adding to it. Closing one removes that position and
    // leaves the other levels open.
    onShowAllMembers: (levelIndex, showsAll) =>
      showsAll
        ? setExpandedOtherLevels(new Set(expandedOtherLevels).add(levelIndex))
        : keepExpanded((other) => other !== levelIndex),
  }

  // There is no dependency list, so the handle is made anew on each render and its methods see the
  // current tree, config and colours. The markup carries the tile's own title, but the picture has
  // a title only if the caller passes one.
  useImperativeHandle(props.ref, () => {
    const draw = (title?: string) => buildDecompSvgMarkup(tree, config, colors, title)
    return {
      getSvgMarkup: () => draw(resolvedTitle).svgMarkup,
      getDataURL: (background = theme.workspaceBg, title) =>
        rasterizeSvgToPngDataUrl(draw(title), background),
      getSummaryTable: () => ({
        ...buildDecompSummaryTable(tree, resolvedTitle),
        accentColor: colors.primaryResolved,
      }),
      getFlatExportDataset: () => buildDecompFlatExportDataset(tree),
      resetView: handleResetView,
    }
  })

  // A single measure, candidate field or opened dimension is enough to leave the empty state. The
  // hooks above run in either case, as React needs them in the same order.
  const isEmptyUnconfigured =
    y.length + config.explainByFields.length + config.expandedDimensions.length === 0
  // In the cascade a pick only sends the path to cross-filtering and doesn't patch the settings,
  // unlike a selection on the stage.
  return (
    <div ref={ref} className="@container flex h-full flex-col overflow-hidden">
      {isEmptyUnconfigured ? (
        <DecompEmptyState classifiedFields={classifiedFields} editing={props.editing} onChange={onChange} />
      ) : tileMode === 'small' ? (
        <DecompCascade
          scene={scene}
          onPick={(node) => emitPathChange(pathTo(tree, node))}
          onRequestExpand={onRequestExpand}
        />
      ) : (
        <>
          <PathBar
            scene={scene}
            tileMode={tileMode}
            canTrim={!props.presentationMode}
            onShowLevel={view.showColumn}
            onRequestExpand={compactTile ? onRequestExpand : undefined}
          />
          <Stage
            scene={scene}
            layout={layout}
            view={view}
            label={resolvedTitle || `${tree.measureLabel} Decomposition Tree`}
            isNarrow={tileMode === 'medium'}
            entrance={entrance}
            onResetView={handleResetView}
          />
        </>
      )}
    </div>
  )
}
