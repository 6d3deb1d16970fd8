/*
 * Draws the dialog that creates a group or, when the request carries `editingGroup`, changes that
 * one. Name, colour and icon start from the group or from defaults and stay in local state until
 * they are submitted, so closing the dialog drops them. Submitting checks the name against the
 * other groups of the category, saves, and closes once the save has gone through. A refusal from
 * either step is shown at the name field, which gets the focus back.
 */
import { FolderPlus, Pencil } from 'lucide-react'
import { useRef, useState } from 'react'
import { getCategoryGroups } from '@/frontend/library/categoryGroups'
import { getLibraryColorSwatch, LIBRARY_COLOR_SWATCHES } from '@/frontend/library/groupColors'
import { getLibraryGroupIcon, LIBRARY_GROUP_PICKER_ICONS } from '@/frontend/library/groupIcons'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { type ExplorerItem, getItemId, getItemLabel } from '@/frontend/state/items/explorerItem'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { ColorSwatches } from '@/frontend/ui/ColorSwatches'
import { Field } from '@/frontend/ui/Field'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { Tag } from '@/frontend/ui/Tag'
import { TextField } from '@/frontend/ui/TextField'
import { TilePicker } from '@/frontend/ui/TilePicker'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import { getLibraryTabTitle, getLibraryUnit } from '@/shared/library/libraryCategoryMeta'
import { LIBRARY_GROUP_MAX_NAME_LENGTH } from '@/shared/library/libraryGroup'
import { pickColorToken } from '@/shared/library/smart/smartBucket'
import { type GroupRequest, saveGroupChanges, saveNewGroup, UNABLE_TO_SAVE, validateName } from './saveGroup'

/**
 * The picker tells colours apart by their CSS value and knows no tokens. A choice is therefore
 * turned back into a token by its place in this list: the third colour is found at index 2, and
 * that index picks the token.
 */
const COLORS = LIBRARY_COLOR_SWATCHES.map(({ color, label }) => ({ value: color, label }))

const ICONS = LIBRARY_GROUP_PICKER_ICONS.map(({ key, label }) => ({
  value: key,
  label,
  icon: getLibraryGroupIcon(key),
}))

const PLACEHOLDERS: Partial<Record<LibraryCategory, string>> = {
  insights: 'e.g. Executive, Sales & Revenue, Finance',
  savedQueries: 'e.g. Monthly Reporting, Admin Scripts',
}

/**
 * Five items give three tags and "+2 more".
 */
const NAMED_ITEMS = 3

const OfferedItems = ({ itemKeys, items }: { itemKeys: string[]; items: readonly ExplorerItem[] }) => (
  <span className="mt-1.5 flex flex-wrap items-center gap-1">
    {itemKeys.slice(0, NAMED_ITEMS).map((key) => {
      // An item that is not among those passed in is shown by its bare key, so the tags and the
      // count still add up to all the keys.
      const item = items.find((other) => getItemId(other) === key)
      return (
        <Tag key={key} writing="words">
          {item ? getItemLabel(item) : key}
        </Tag>
      )
    })}
    {itemKeys.length > NAMED_ITEMS && <span className="text-xs">+{itemKeys.length - NAMED_ITEMS} more</span>}
  </span>
)

interface GroupEditorModalProps {
  connectionId: string
  /**
   * Its `itemKeys` are offered for assignment to a new group; a save of an existing group does not
   * use them.
   */
  request: GroupRequest
  /** Those of the request's category. */
  items: readonly ExplorerItem[]
  onClose: () => void
}

export const GroupEditorModal = ({ connectionId, request, items, onClose }: GroupEditorModalProps) => {
  const { category, editingGroup, itemKeys = [] } = request
  // The whole map is selected and the groups are picked out afterwards. A selector that built a
  // new array at each call would look like a change to the store every time.
  const groupsByConnection = useLibraryStore((state) => state.groupsByConnection)
  const groups = getCategoryGroups(groupsByConnection, connectionId, category)
  const [typedName, setTypedName] = useState(editingGroup?.name ?? '')
  // The number of groups serves as the index of the suggested colour, so with two groups present
  // the new one starts from index 2. The value is taken on the first render, and groups that
  // arrive later do not change it.
  const [colorToken, setColorToken] = useState(editingGroup?.colorToken ?? pickColorToken(groups.length))
  // The picker has no folder to mark, so a group without an icon starts from one that it does
  // offer.
  const [icon, setIcon] = useState(editingGroup?.icon ?? 'briefcase')
  const [assignSelected, setAssignSelected] = useState(true)
  const [error, setError] = useState<string>()
  const [submitting, setSubmitting] = useState(false)
  const nameField = useRef<HTMLInputElement>(null)
  // The trimmed form is what gets counted, checked and saved. The field keeps the typed text, or a
  // space at the end would vanish before the next word could be typed.
  const name = typedName.trim()

  const refuse = (message: string) => {
    setError(message)
    nameField.current?.focus()
  }
  const handleGroupModalSubmit = async () => {
    // The group being edited is left out, as it would otherwise clash with its own unchanged name.
    // For a new group the id compared with is undefined, so all groups stay in.
    const clash = validateName(
      name,
      groups.filter(({ id }) => id !== editingGroup?.id),
    )
    // Comes before the button is disabled, so a refused name can be corrected and submitted at
    // once.
    if (clash) return refuse(clash)
    setSubmitting(true)
    try {
      const look = { name, colorToken, icon }
      if (editingGroup) await saveGroupChanges(editingGroup, look)
      else await saveNewGroup({ connectionId, category }, look, assignSelected ? itemKeys : [])
      // `submitting` stays true after a success, which keeps the button from starting a second
      // save while the dialog is being taken away.
      onClose()
    } catch (failure) {
      // An error with an empty message would leave the user without a reason, hence the fixed
      // text.
      refuse(extractErrorMessage(failure) || UNABLE_TO_SAVE)
      setSubmitting(false)
    }
  }

  return (
    <Dialog
      size="sm"
      icon={editingGroup ? Pencil : FolderPlus}
      title={editingGroup ? 'Edit Custom Group' : 'New Custom Group'}
      description={getLibraryTabTitle(category)}
      closeLabel="Close modal"
      submit={{
        label: editingGroup ? 'Save Changes' : 'Create Group',
        disabled: !name || submitting,
        run: () => void handleGroupModalSubmit(),
      }}
      onClose={onClose}
    >
      <div className="flex flex-col gap-4">
        <Field label="Group Name" aside={`${name.length}/${LIBRARY_GROUP_MAX_NAME_LENGTH}`} error={error}>
          <TextField
            ref={nameField}
            value={typedName}
            maxLength={LIBRARY_GROUP_MAX_NAME_LENGTH}
            placeholder={PLACEHOLDERS[category] ?? 'e.g. Core Entities, Billing, Reference'}
            onChange={(typed) => {
              // A message about the earlier name no longer applies once the name is edited.
              setTypedName(typed)
              setError(undefined)
            }}
          />
        </Field>
        <Field label="Accent Color" aside="Adapts to active theme">
          <ColorSwatches
            colors={COLORS}
            value={getLibraryColorSwatch(colorToken).color}
            onChange={(color) =>
              setColorToken(pickColorToken(COLORS.findIndex(({ value }) => value === color)))
            }
          />
        </Field>
        <Field label="Icon">
          <TilePicker iconsOnly columns={6} options={ICONS} value={icon} onChange={setIcon} />
        </Field>
        {itemKeys.length > 0 && (
          <div className="rounded-lg border border-line bg-subtle p-2.5">
            <Checkbox
              checked={assignSelected}
              onChange={setAssignSelected}
              hint={<OfferedItems itemKeys={itemKeys} items={items} />}
            >
              <span className="wrap-anywhere">
                Assign {itemKeys.length} selected {getLibraryUnit(category, itemKeys.length)} to “
                {name || 'this group'}”
              </span>
            </Checkbox>
          </div>
        )}
      </div>
    </Dialog>
  )
}
