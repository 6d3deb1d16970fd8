/*
 * Shows the dialog for editing brand kits, with the list of kits beside the editor. The draft
 * being edited lives in the studio store, while the brand kit store knows which kit is active; the
 * dialog joins them by the draft's id. Saving runs through the studio store and marks the dialog
 * as busy meanwhile.
 */
import { Check, Paintbrush } from 'lucide-react'
import { useLayoutEffect, useRef } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { BrandKitEditor } from './brand/BrandKitEditor'
import { BrandKitList } from './brand/BrandKitList'
import { useStudioStore } from './brand/studioStore'
import { useBrandKitStore } from './brandKitStore'

/** Where brand kits are made, previewed and applied. Open while it is mounted. */
export const BrandKitStudioModal = () => {
  // While this is empty, the footer has no button to activate or deactivate the kit.
  const id = useStudioStore((state) => state.draft.id)
  // Yields a boolean, so typing redraws the dialog only when the name turns blank or stops being
  // so. Spaces alone count as blank.
  const hasName = useStudioStore((state) => state.draft.name.trim() !== '')
  const saving = useStudioStore((state) => state.saving)
  const isActive = useBrandKitStore((state) => state.activeProfileId === id)
  const { followProfiles, startNewProfile, handleSave } = useStudioStore.getState()
  const { setActiveProfileId, closeStudioModal } = useBrandKitStore.getState()
  const nameField = useRef<HTMLInputElement>(null)
  // A layout effect runs before the browser paints.
  useLayoutEffect(followProfiles, [followProfiles])

  return (
    <Dialog
      size="xl"
      icon={Paintbrush}
      title="Brand Kit & Custom Palette Studio"
      description="White-label client logos, auto-harmonized Light/Dark themes, and export stamps — stored 100% locally."
      closeLabel="Close Brand Kit Studio"
      line="warm"
      cancel="Close"
      busy={saving}
      submit={{
        label: saving ? 'Saving…' : 'Save & Apply',
        icon: Check,
        disabled: !hasName,
        run: handleSave,
      }}
      footer={
        id && (
          <Button onClick={() => setActiveProfileId(isActive ? null : id)}>
            {isActive ? 'Deactivate Brand Kit' : 'Set as Active'}
          </Button>
        )
      }
      onClose={closeStudioModal}
    >
      <div className="grid grid-cols-[208px_minmax(0,1fr)] gap-4">
        <BrandKitList
          onNew={() => {
            // The fresh draft comes first, then the cursor goes to its name.
            startNewProfile()
            nameField.current?.focus()
          }}
        />
        <BrandKitEditor nameField={nameField} />
      </div>
    </Dialog>
  )
}
