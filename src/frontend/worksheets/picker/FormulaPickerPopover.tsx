/*
 * Renders the side panel in which a function or recipe is searched for, chosen and filled in.
 * Search text, open categories and the current builder all live with the caller, and changes go up
 * as patches. Favorites, recipe cards and catalog rows share one `onChoose`, which opens a builder
 * for the anchor cell and so brings up the builder card in the same panel. The close button,
 * Escape and a successful insertion all end in the same `close`, which hands the focus back to the
 * sheet.
 */
import { X } from 'lucide-react'
import { type ReactNode, useEffect, useRef } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { Caption } from '@/frontend/ui/Caption'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { roving } from '@/frontend/ui/roving'
import { SearchField } from '@/frontend/ui/SearchField'
import { Section } from '@/frontend/ui/Section'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { setFormulaPickerOpen } from '@/frontend/worksheets/actions/editing'
import { FxIcon } from '@/frontend/worksheets/formulaSigns'
import { useScene, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { coordToA1 } from '@/shared/worksheets/references'
import { BuilderCard } from './BuilderCard'
import { type FormulaBuilder, type FormulaTemplate, openBuilder } from './formulaBuilder'
import { CATEGORIES, type CatalogEntry, FORMULA_CATALOG, searchCatalog } from './formulaCatalog'
import { type ModelingRecipe, searchRecipes } from './modelingRecipes'

/**
 * Without a `builder` nothing is chosen, and the panel shows just the search and the lists.
 */
export interface PickerState {
  search: string
  openCategories: readonly string[]
  builder?: FormulaBuilder
}

/**
 * The selected template is compared by identity, so a copy of a catalog entry or recipe would not
 * be marked as selected.
 */
interface Choice {
  selected: FormulaTemplate | undefined
  onChoose: (template: FormulaTemplate) => void
}

/**
 * Filtered once when the module loads. The search does not narrow the favorites.
 */
const FAVORITES = FORMULA_CATALOG.filter(({ isFavorite }) => isFavorite)

const Group = ({ title, children }: { title: string; children: ReactNode }) => (
  <div className="flex flex-col gap-1.5">
    <Caption as="h3">{title}</Caption>
    {children}
  </div>
)

const RecipeCard = ({ recipe, selected, onChoose }: Choice & { recipe: ModelingRecipe }) => (
  <button
    type="button"
    aria-pressed={recipe === selected}
    onClick={() => onChoose(recipe)}
    className={cx(
      'min-w-0 rounded-lg border bg-surface px-2.5 py-1.5 text-left transition-colors hover:bg-surface-hover',
      recipe === selected ? 'border-accent ring-1 ring-accent' : 'border-line hover:border-hairline',
    )}
  >
    <Truncate className="font-medium">{recipe.name}</Truncate>
    <Truncate className="font-mono text-2xs text-muted">{recipe.exampleFormula}</Truncate>
  </button>
)

const FunctionRow = ({ entry, selected, onChoose }: Choice & { entry: CatalogEntry }) => (
  <button
    type="button"
    data-roving={0}
    aria-current={entry === selected}
    onClick={() => onChoose(entry)}
    className={cx(
      'block w-full rounded-md py-1 pr-2 pl-6 text-left transition-colors -outline-offset-2',
      entry === selected ? 'bg-pick' : 'hover:bg-hover',
    )}
  >
    <span className="flex items-baseline gap-2 font-mono">
      <span className="font-semibold text-sm">{entry.name}</span>
      <Truncate className="text-2xs text-muted">{entry.signature}</Truncate>
    </span>
    <span className="block text-secondary text-sm">{entry.description}</span>
  </button>
)

/**
 * As with the builder card, a patch holds only what changes. A key given as undefined is meant to
 * clear that part, which is how the builder is dropped.
 */
interface FormulaPickerPopoverProps {
  state: PickerState
  onChange: (patch: Partial<PickerState>) => void
}

/** Finds a function or a recipe for the active cell. It stands beside the grid, from which it takes references. */
export const FormulaPickerPopover = ({
  state: { search, openCategories, builder },
  onChange,
}: FormulaPickerPopoverProps) => {
  const { id, focusSheet } = useWorksheet()
  const sheet = useScene((scene) => scene.sheet)
  const cell = useScene(({ session }) => session.anchor)
  const searchField = useRef<HTMLInputElement>(null)
  useEffect(() => searchField.current?.focus(), [])

  // Normalized once, so that both searches and the IFNA tip see the same text. A search of spaces
  // alone counts as empty and does not force the categories open.
  const query = search.trim().toLowerCase()
  const entries = searchCatalog(query)
  const recipes = searchRecipes(query)
  const choice: Choice = {
    selected: builder?.template,
    // Proposes references for the anchor cell as it is now. Choosing the same template again
    // therefore starts over and replaces the texts typed so far.
    onChoose: (template) => onChange({ builder: openBuilder(template, sheet, cell) }),
  }
  // The focused element goes away with the panel, so the keyboard has to be handed to the sheet
  // explicitly.
  const close = () => {
    setFormulaPickerOpen(id, false)
    focusSheet()
  }
  // `isOpen` is the state wanted, not the present one. The list is read-only, so either way a new
  // array goes up.
  const toggle = (category: string, isOpen: boolean) =>
    onChange({
      openCategories: isOpen
        ? [...openCategories, category]
        : openCategories.filter((other) => other !== category),
    })

  // The builder card is keyed by template name: another choice mounts a new card, which scrolls
  // into view and takes the focus, while the same choice keeps the mounted one. The card's patches
  // are merged over the present builder here, so the caller always gets a whole builder.
  return (
    <aside
      aria-label="Insert Formula Picker"
      className="flex w-90 shrink-0 flex-col border-line border-l bg-subtle"
      onKeyDown={(event) => {
        // A control inside the panel that has used Escape for itself marks the event with
        // `preventDefault`, and the panel then stays open.
        if (event.key === 'Escape' && !event.defaultPrevented) close()
      }}
    >
      <header className="flex h-10 shrink-0 items-center gap-2 border-line border-b pr-1.5 pl-3">
        <span className="text-accent">
          <FxIcon />
        </span>
        <h2 className="font-semibold">Insert Formula</h2>
        <Tag tone="sky">{coordToA1(cell.row, cell.col)}</Tag>
        <IconButton icon={X} label="Close Formula Picker" className="ml-auto" onClick={close} />
      </header>
      <div className="flex min-h-0 flex-1 scroll-py-3 flex-col gap-3.5 overflow-y-auto p-3 *:shrink-0">
        <SearchField
          ref={searchField}
          className="text-sm"
          label="Search formulas or describe what to calculate…"
          value={search}
          onChange={(search) => onChange({ search })}
        />
        {query.includes('ifna') && (
          <Callout kind="info">
            Tip: Use <code className="font-mono text-sm">IFERROR</code> instead of{' '}
            <code className="font-mono text-sm">IFNA</code> for 100% portability across Excel, Google Sheets,
            and Apple Numbers.
          </Callout>
        )}
        <Group title="Quick Favorites">
          <div className="grid grid-cols-3 gap-1.5 font-mono">
            {FAVORITES.map((entry) => (
              <Button
                key={entry.name}
                size="small"
                variant={entry === choice.selected ? 'active' : 'standard'}
                aria-pressed={entry === choice.selected}
                onClick={() => choice.onChoose(entry)}
              >
                {entry.name}
              </Button>
            ))}
          </div>
        </Group>
        {builder && (
          <BuilderCard
            key={builder.template.name}
            builder={builder}
            onChange={(patch) => onChange({ builder: { ...builder, ...patch } })}
            onBack={() => {
              // This removes the card together with the button just pressed, so the focus moves to
              // the search field instead of getting lost.
              onChange({ builder: undefined })
              searchField.current?.focus()
            }}
            onInserted={close}
          />
        )}
        {recipes.length > 0 && (
          <Group title="Modeling Recipes (1-Click)">
            <div className="grid grid-cols-2 gap-1.5">
              {recipes.map((recipe) => (
                <RecipeCard key={recipe.id} recipe={recipe} {...choice} />
              ))}
            </div>
          </Group>
        )}
        <Group title={`Categories (${entries.length} universal functions)`}>
          <div className="-mx-1.5" {...roving('vertical')}>
            {CATEGORIES.map((category) => {
              // A category without matches is left out altogether. During a search each listed one
              // is open, whatever `openCategories` says, so that no match stays hidden. A toggle
              // made meanwhile is still recorded and shows once the search is cleared.
              const listed = entries.filter((entry) => entry.category === category)
              return (
                listed.length > 0 && (
                  <Section
                    key={category}
                    title={category}
                    count={listed.length}
                    open={query !== '' || openCategories.includes(category)}
                    onToggle={() => toggle(category, !openCategories.includes(category))}
                  >
                    {listed.map((entry) => (
                      <FunctionRow key={entry.name} entry={entry} {...choice} />
                    ))}
                  </Section>
                )
              )
            })}
          </div>
        </Group>
      </div>
    </aside>
  )
}
