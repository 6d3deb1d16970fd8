/*
 * Shows a starting point for a tree that has nothing set up yet. The classified fields are reduced
 * once to a starter, a best measure plus up to four dimensions, and that one object feeds the
 * button's label, the patch it sends and the quick-add pills, so the three agree. With an
 * `editing` object the clicks go to its callbacks and the pills appear. Without one, the main
 * button sends the patch through `onChange` and there are no pills.
 */
import { Hash, Sparkles, Type } from 'lucide-react'
import type { VisualProps } from '@/frontend/insights/visuals/visual'
import type { VisualPatch } from '@/frontend/insights/visuals/visualPatch'
import { Button } from '@/frontend/ui/Button'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { tinted } from '@/frontend/ui/tinted'
import { asXLevels } from '@/shared/insights/engine/shelf/effectiveLevels'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { pickBestMeasure } from '@/shared/insights/recognition/pickBestFields'
import { shelfMeasure } from '@/shared/insights/recognition/shelfMeasure'

/**
 * Made once at module level, so the icon components keep their identity between renders and React
 * doesn't remount them.
 */
const MeasureIcon = tinted(Hash, 'text-mint-fg')
const DimensionIcon = tinted(Type, 'text-sky-fg')

/**
 * Both ends count: 2 and 30 distinct values pass, 1 and 31 don't. A single value would give a
 * level with just one branch.
 */
const splitsWell = ({ stats }: ClassifiedField): boolean =>
  stats.distinctCount >= 2 && stats.distinctCount <= 30

/**
 * Fields that split well come first, but the others still fill free places. The sort is stable, so
 * distinct counts 500, 12, 1, 4 end up as 12, 4, 500, 1. `filter` has already made a new array, so
 * sorting leaves the caller's list alone.
 */
const suggestStarter = (fields: ClassifiedField[]) => ({
  bestMeasure: pickBestMeasure(fields.filter(({ kind }) => kind === 'measure')),
  topDims: fields
    .filter(({ kind }) => kind !== 'measure')
    .sort((a, b) => Number(splitsWell(b)) - Number(splitsWell(a)))
    .slice(0, 4),
})

type Starter = ReturnType<typeof suggestStarter>

/**
 * Names at most two dimensions. With the measure Sales and Region, City and Product the text is
 * "Auto-Build: Sales by Region › City › …". Without a measure it starts with "Row Count" and gets
 * no ellipsis, and without dimensions the "by" part is dropped.
 */
const describeStarter = ({ bestMeasure, topDims }: Starter): string => {
  const preview = topDims.slice(0, 2).map(({ name }) => name)
  if (bestMeasure && topDims.length > 2) preview.push('…')
  return `Auto-Build: ${bestMeasure?.name ?? 'Row Count'}${preview.length > 0 ? ` by ${preview.join(' › ')}` : ''}`
}

/**
 * All suggested dimensions become candidates for a split, the first three also go on the x levels,
 * and just the first is opened as a manual level. With no dimensions these lists are empty, and
 * with no measure `y` is empty too. The empty path leaves no member chosen.
 */
const buildStarter = ({ bestMeasure, topDims }: Starter): VisualPatch => {
  const explainByFields = topDims.map(({ name }) => ({ field: name }))
  return {
    encoding: {
      y: bestMeasure ? [shelfMeasure(bestMeasure)] : [],
      ...asXLevels(explainByFields.slice(0, 3)),
    },
    decompConfig: {
      explainByFields,
      expandedDimensions: explainByFields.slice(0, 1).map(({ field }) => ({ field, splitMode: 'manual' })),
      activePath: [],
    },
  }
}

/**
 * `bar` is a width in drawing units. It starts at 7 inside a card 58 wide, so the longest one
 * used, 44, ends at 51.
 */
const MiniCard = ({ x, y, bar, className }: { x: number; y: number; bar: number; className: string }) => (
  <g transform={`translate(${x} ${y})`} className={className}>
    <rect width="58" height="24" rx="6" className="fill-surface stroke-current" />
    <rect x="7" y="7" width="24" height="3" rx="1.5" className="fill-hairline" />
    <rect x="7" y="14" width={bar} height="3.5" rx="1.75" className="fill-current" />
  </g>
)

/**
 * The curves are drawn to fit the cards by hand: the first card ends at x 59, where its curves
 * start, and the next columns begin at 89 and 177. Moving a card means changing its path as well.
 */
const TreeDrawing = () => (
  <svg width="236" height="86" viewBox="0 0 236 86" aria-hidden="true" fill="none" strokeWidth="1.25">
    <path d="M59 55C75 55 73 73 89 73" className="stroke-hairline" />
    <path d="M59 53C75 53 73 31 89 31" strokeWidth="2" className="stroke-accent" />
    <path
      d="M147 30C163 30 161 13 177 13M147 32C163 32 161 47 177 47"
      strokeWidth="2"
      className="stroke-warm"
    />
    <MiniCard x={1} y={42} bar={44} className="text-accent" />
    <MiniCard x={89} y={19} bar={32} className="text-accent" />
    <MiniCard x={89} y={61} bar={12} className="text-hairline" />
    <MiniCard x={177} y={1} bar={28} className="text-warm" />
    <MiniCard x={177} y={35} bar={16} className="text-warm" />
  </svg>
)

export const DecompEmptyState = ({
  classifiedFields,
  editing,
  onChange,
}: Pick<VisualProps, 'classifiedFields' | 'editing' | 'onChange'>) => {
  const starterSuggestions = suggestStarter(classifiedFields)
  const { bestMeasure, topDims } = starterSuggestions
  // The measure comes first, then up to three dimensions, one fewer than the starter may hold.
  // These are the same objects as in the starter, which is why comparing with `bestMeasure` picks
  // the right icon. An empty list hides all the actions.
  const offered = [...(bestMeasure ? [bestMeasure] : []), ...topDims.slice(0, 3)]
  return (
    <div className="h-full overflow-y-auto">
      <EmptyState
        picture={<TreeDrawing />}
        title="Explore Root Causes with Decomp Tree"
        actions={
          offered.length > 0 && (
            <>
              <span className="flex min-w-0 max-w-80">
                <Button
                  variant="primary"
                  icon={Sparkles}
                  onClick={() =>
                    editing ? editing.onAutoBuild() : onChange(buildStarter(starterSuggestions))
                  }
                >
                  {describeStarter(starterSuggestions)}
                </Button>
              </span>
              {editing && (
                <div className="mt-1 flex w-full flex-wrap items-center justify-center gap-1.5 text-muted text-sm">
                  Quick add:
                  {offered.map((field) => (
                    <Button
                      key={field.name}
                      size="small"
                      pill
                      icon={field === bestMeasure ? MeasureIcon : DimensionIcon}
                      onClick={() => editing.onQuickAddField(field)}
                    >
                      {field.name}
                    </Button>
                  ))}
                </div>
              )}
            </>
          )
        }
      >
        Break down a measure step-by-step across dimensions—or let local Smart Splits find the top driver
        instantly.
      </EmptyState>
    </div>
  )
}
