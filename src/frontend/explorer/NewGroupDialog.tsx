/*
 * Asks for the name and colour of a new library group and creates it through the library store.
 * The pending request in that store decides whether the form exists: clearing it closes the
 * dialog, after success as well as on cancel. A failure keeps the dialog open with its message at
 * the name field.
 */
import { useState } from 'react'
import { getCategoryGroups } from '@/frontend/library/categoryGroups'
import { LIBRARY_COLOR_SWATCHES } from '@/frontend/library/groupColors'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { NewGroupRequest } from '@/frontend/library/libraryStoreState'
import { showToast } from '@/frontend/shell/toasts'
import { ColorSwatches } from '@/frontend/ui/ColorSwatches'
import { Field } from '@/frontend/ui/Field'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { TextField } from '@/frontend/ui/TextField'
import { extractErrorMessage } from '@/shared/errorMessage'
import { LIBRARY_GROUP_MAX_NAME_LENGTH } from '@/shared/library/libraryGroup'

const swatches = LIBRARY_COLOR_SWATCHES.map(({ color, label }) => ({ value: color, label }))

/** Each new group begins with the next colour. */
const nextColor = ({ connectionId, category }: NewGroupRequest) => {
  // Counts the groups of the same connection and category and wraps around at the end of the
  // swatches. With 8 swatches, 3 existing groups give index 3, and 8 give index 0 again. No
  // swatches at all make the index NaN, hence the empty string.
  const groups = getCategoryGroups(useLibraryStore.getState().groupsByConnection, connectionId, category)
  return swatches[groups.length % swatches.length]?.value ?? ''
}

const GroupForm = ({ request }: { request: NewGroupRequest }) => {
  const [name, setName] = useState('')
  // Passed as a function so that it runs once per mounted form; a group that appears later doesn't
  // change the chosen colour.
  const [color, setColor] = useState(() => nextColor(request))
  const [error, setError] = useState<string>()
  const [isBusy, setBusy] = useState(false)
  const { createGroup, clearPendingNewGroupRequest } = useLibraryStore.getState()

  const create = async () => {
    const { connectionId, category, initialItemKeys } = request
    // The form works with colour values while the store wants the token, so it is looked up here.
    // A colour outside the swatches leaves it undefined.
    const colorToken = LIBRARY_COLOR_SWATCHES.find((swatch) => swatch.color === color)?.token
    // Reset by hand only after a failure; on success the cleared request unmounts the form.
    setBusy(true)
    try {
      const group = await createGroup({ connectionId, category, name, colorToken, initialItemKeys })
      clearPendingNewGroupRequest()
      showToast(`Created "${group.name}" with 1 item`, 'success')
    } catch (failure) {
      setError(extractErrorMessage(failure) || 'Unable to save group.')
      setBusy(false)
    }
  }
  return (
    <Dialog
      size="sm"
      title="New Custom Group"
      submit={{ label: 'Create Group', disabled: !name.trim(), run: () => void create() }}
      busy={isBusy}
      onClose={clearPendingNewGroupRequest}
    >
      <div className="flex flex-col gap-4">
        <Field label="Group Name" error={error}>
          <TextField
            value={name}
            maxLength={LIBRARY_GROUP_MAX_NAME_LENGTH}
            onChange={(typed) => {
              setName(typed)
              setError(undefined)
            }}
          />
        </Field>
        <Field label="Accent Color">
          <ColorSwatches colors={swatches} value={color} onChange={setColor} />
        </Field>
      </div>
    </Dialog>
  )
}

/** Stands in for the library's own dialog, as long as there is no library. */
export const NewGroupDialog = () => {
  const request = useLibraryStore((state) => state.pendingNewGroupRequest)
  // The key gives each request a fresh form. Without it, a second request would inherit the typed
  // name, colour and error of the first.
  return request && <GroupForm key={request.seq} request={request} />
}
