/*
 * Runs the two steps of saving a project: first the form, then a summary of the file that was
 * written. SaveForm reports a SavedProject, which is stored here and passed on to the caller, and
 * its presence is what switches the view. Closing goes through the caller's onClose in both steps.
 */
import { FolderOpen, PackageCheck, ShieldCheck } from 'lucide-react'
import { useState } from 'react'
import { getRevealAction } from '@/frontend/common/getRevealAction'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { APP_BRANDING } from '@/shared/app/branding'
import type { SavedProject } from '@/shared/projects/projectExport'
import { formatByteSize, joinFacts, listCounts } from './projectTexts'
import { SaveForm } from './save/SaveForm'

/**
 * Offers no cancel button, since the file is already written; Done and the dialog's own close both
 * call onClose. Worksheets that couldn't be read are listed by name, and that warning appears only
 * when there are some.
 */
const SavedView = ({ saved, onClose }: { saved: SavedProject; onClose: () => void }) => {
  const platform = useWorkbenchStore((state) => state.platform)
  // The platform goes in along with the path, and both the button's label and its click handler
  // come from the result.
  const reveal = getRevealAction(platform, saved.filePath)
  return (
    <Dialog
      icon={PackageCheck}
      tone="mint"
      title="Project Saved"
      description={`Portable ${APP_BRANDING.productName} project ready to share or move`}
      closeLabel="Close save project modal"
      footer={
        <Button icon={FolderOpen} onClick={reveal.onClick}>
          {reveal.label}
        </Button>
      }
      cancel={null}
      submit={{ label: 'Done', run: onClose }}
      onClose={onClose}
    >
      <div className="grid gap-3">
        <Callout kind="success" title={`Saved ${saved.fileName}`}>
          <p className="mt-0.5 font-mono text-secondary text-xs">{saved.filePath}</p>
          <p className="mt-1.5 text-sm tabular-nums">
            {joinFacts(
              ...listCounts(saved.summaryCounts).map(({ text }) => text),
              formatByteSize(saved.bytesWritten),
            )}
          </p>
        </Callout>
        {saved.damagedWorksheets.length > 0 && (
          <Callout kind="warning" title="Some worksheets can’t be read and aren’t in the file">
            {saved.damagedWorksheets.join(', ')}
          </Callout>
        )}
        <p className="flex gap-2 px-2.75 text-secondary text-sm">
          <ShieldCheck className="size-4 text-mint-fg" />
          Verified credential-free — zero usernames, passwords, SSH credentials, or AI keys were written to
          this file.
        </p>
      </div>
    </Dialog>
  )
}

interface SaveProjectModalProps {
  /**
   * Called as soon as the file is saved, while the summary is still to be shown. A caller that
   * unmounts the modal here would take the summary away; onClose is the signal for that.
   */
  onSaved: (saved: SavedProject) => void
  onClose: () => void
}

/** Packs connections and their saved work into one file. Open while it is mounted. */
export const SaveProjectModal = ({ onSaved, onClose }: SaveProjectModalProps) => {
  const [saved, setSaved] = useState<SavedProject>()
  // Replaces the form, so SaveForm unmounts and its entries are dropped. Nothing sets saved back
  // to undefined, and another save needs a fresh mount.
  if (saved) return <SavedView saved={saved} onClose={onClose} />
  return (
    <SaveForm
      onSaved={(result) => {
        setSaved(result)
        onSaved(result)
      }}
      onClose={onClose}
    />
  )
}
