/*
 * Shows the active cell's text, or the draft of the running edit, between the edit buttons and the
 * formula's result. The bar displays a draft wherever it is being typed, but useDraftField
 * receives the edit only while it takes place in the bar. Without focus, a formula's own text is
 * transparent and a coloured copy lies over it. Once an edit ends with the focus still in the
 * field, the focus returns to the grid.
 */
import { Check, X } from 'lucide-react'
import { useEffectEvent, useLayoutEffect } from 'react'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { ToolbarDivider } from '@/frontend/ui/Toolbar'
import { tinted } from '@/frontend/ui/tinted'
import { cancelEdit, startFormulaBarEdit, toggleFormulaPicker } from '@/frontend/worksheets/actions/editing'
import { commitEdit } from '@/frontend/worksheets/actions/mutateWorkbook'
import { activeCell } from '@/frontend/worksheets/actions/scene'
import { buildHighlightedFormulaSegments, referenceColor } from '@/frontend/worksheets/formulaDraft'
import { FxIcon } from '@/frontend/worksheets/formulaSigns'
import { toOneLine } from '@/frontend/worksheets/oneLine'
import { getEditableCellText } from '@/frontend/worksheets/session'
import { useDraftField } from '@/frontend/worksheets/useDraftField'
import { isEditInBar, keepFocus, useScene, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { isFormulaText } from '@/shared/worksheets/cellInput'
import { FormulaPreview } from './FormulaPreview'
import { NameBox } from './NameBox'

/**
 * Made once, outside the component. A component type created during render would be new each time,
 * and React would remount the icon.
 */
const MintCheck = tinted(Check, 'text-mint-fg')

/** Covers the text field, letter on letter, while the field has no focus. */
const ColoredFormula = ({ formula }: { formula: string }) => (
  <div
    aria-hidden="true"
    className="pointer-events-none absolute inset-0 overflow-hidden text-ellipsis whitespace-pre border border-transparent px-2 leading-5.5 peer-focus:hidden"
  >
    {buildHighlightedFormulaSegments(formula).map(({ start, text, colorIdx }) =>
      colorIdx === undefined ? (
        toOneLine(text)
      ) : (
        <span
          key={start}
          style={{ color: `oklch(from ${referenceColor(colorIdx)} var(--code-lightness) c h)` }}
          className="rounded-sm bg-current/10 py-px"
        >
          {text}
        </span>
      ),
    )}
  </div>
)

export const FormulaBar = () => {
  const { id, formulaBarInputRef, focusSheet } = useWorksheet()
  // The draft wins even when it is empty, because ?? passes over only null and undefined. With ||
  // the cell's old text would come back as soon as the user cleared the field.
  const text = useScene((scene) => scene.session.editing?.draftText ?? getEditableCellText(activeCell(scene)))
  const isEditing = useScene(({ session }) => session.editing !== null)
  // Null while the edit takes place outside the bar, although the text above still follows that
  // draft.
  const ownEdit = useScene((scene) => (isEditInBar(scene) ? scene.session.editing : null))
  const isPickerOpen = useScene(({ session }) => session.isFormulaPickerOpen)
  // These props are spread onto the input last, so one of the same name would replace what is set
  // before it, onFocus included.
  const draftField = useDraftField(formulaBarInputRef, ownEdit)
  // A text that only looks like a formula has no result to show.
  const isFormula = useScene((scene) =>
    isEditing ? isFormulaText(text) : activeCell(scene)?.formula !== undefined,
  )

  // However the edit ended, by a button or a shortcut, the grid gets the focus back.
  const leaveBar = useEffectEvent(() => document.activeElement === formulaBarInputRef.current && focusSheet())
  // A layout effect runs before the browser paints, so the focus moves without a frame in between.
  // It also runs on mount, where the check of the active element keeps the bar from pulling the
  // focus to the grid. As an effect event, leaveBar isn't a dependency.
  useLayoutEffect(() => {
    if (!isEditing) leaveBar()
  }, [isEditing])

  // The buttons handle mouse down because a press would by default take the focus from the field
  // before the click arrives. ColoredFormula has to stay after the input as its sibling:
  // peer-focus reaches only later siblings, and the copy would otherwise cover the text while it
  // is edited. The mono font is set on the parent of both so that their letters line up.
  return (
    <div className="flex h-8.5 shrink-0 items-center gap-1 border-hairline border-b px-2.5">
      <NameBox />
      <IconButton
        icon={FxIcon}
        label="Insert Formula"
        tooltip="Insert Formula (⇧F3)"
        size="small"
        variant={isPickerOpen || isFormula ? 'warm' : 'quiet'}
        className="ml-0.5"
        onMouseDown={keepFocus}
        onClick={() => toggleFormulaPicker(id)}
      />
      {/* These buttons keep their room between edits: otherwise the first click would move the text. */}
      <IconButton
        icon={X}
        label="Cancel edit"
        tooltip="Cancel edit (Esc)"
        size="small"
        variant={isEditing ? 'danger' : 'quiet'}
        disabled={!isEditing}
        onMouseDown={keepFocus}
        onClick={() => cancelEdit(id)}
      />
      <IconButton
        icon={isEditing ? MintCheck : Check}
        label="Commit edit"
        tooltip="Commit edit (Enter)"
        size="small"
        disabled={!isEditing}
        onMouseDown={keepFocus}
        onClick={() => commitEdit(id, 'none')}
      />
      <ToolbarDivider />
      <div className={cx('relative flex h-6 min-w-0 flex-1', isFormula && 'font-mono text-sm')}>
        <input
          ref={formulaBarInputRef}
          aria-label="Formula bar input"
          placeholder="Type a value or start with = for a formula…"
          value={toOneLine(text)}
          onFocus={() => startFormulaBarEdit(id)}
          className={cx(
            'peer w-full rounded-md border border-transparent px-2 outline-3 outline-transparent outline-offset-0 transition-[border-color,outline-color] not-focus:hover:border-hairline focus:border-accent focus:outline-accent/20',
            isFormula && 'not-focus:text-transparent',
          )}
          {...draftField}
        />
        {isFormula && <ColoredFormula formula={text} />}
      </div>
      {isFormula && <FormulaPreview formula={text} />}
    </div>
  )
}
