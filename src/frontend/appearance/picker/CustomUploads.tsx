/*
 * Lets the user upload an image by drop or by file dialog, and choose or delete saved ones. Both
 * ways of uploading run through one function, which selects the new image on success or reports
 * the error. The store holds the assets and the uploading flag, the parent holds the error, and
 * only the id being deleted is local.
 */
import { ImagePlus, Trash2, Upload } from 'lucide-react'
import { useState } from 'react'
import { getServedBackgroundUrl } from '@/frontend/appearance/backgroundImages'
import { useBackgroundStore } from '@/frontend/appearance/backgroundStore'
import { showToast } from '@/frontend/shell/toasts'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { Caption } from '@/frontend/ui/Caption'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { IconTile } from '@/frontend/ui/IconTile'
import { Spinner } from '@/frontend/ui/Spinner'
import { useFileDrop } from '@/frontend/ui/useFileDrop'
import type { BackgroundAsset } from '@/shared/appearance/background'
import type { BackgroundImportResult } from '@/shared/appearance/backgroundRequests'
import type { BackgroundChoice } from './backgroundChoice'
import { PictureTile, TileGrid } from './PictureTile'

interface CustomUploadsProps {
  choice: BackgroundChoice
  /** Why the last upload failed. */
  error: string | null
  /**
   * Null clears the message.
   */
  setError: (error: string | null) => void
}

export const CustomUploads = ({ choice, error, setError }: CustomUploadsProps) => {
  const customAssets = useBackgroundStore((state) => state.customAssets)
  const uploading = useBackgroundStore((state) => state.uploading)
  // The actions are taken without a subscription, as only the assets and the flag need to redraw
  // the component.
  const { pickAndUploadCustom, uploadCustomFile, deleteCustomAsset } = useBackgroundStore.getState()
  // Marks the one tile whose delete button is busy, and blocks a second deletion meanwhile.
  const [deletingId, setDeletingId] = useState<string | null>(null)
  // The kind is checked first because customAssetId belongs to custom backgrounds only.
  const isShown = (id: string) => choice.shown.kind === 'custom' && choice.shown.customAssetId === id

  // Takes the sending step as a function, so that nothing is sent when the guard turns the call
  // away.
  const upload = async (send: () => Promise<BackgroundImportResult>) => {
    // The drop zone keeps its handlers during an upload, so a busy button alone wouldn't stop a
    // second file.
    if (uploading) return
    // An old message would otherwise stand beside the new upload while it runs.
    setError(null)
    const reply = await send()
    // The new image becomes the background at once, with no further click.
    if (reply.ok) choice.choose({ kind: 'custom', customAssetId: reply.asset.id })
    else if ('error' in reply) setError(reply.error)
  }

  // Deletes first and touches the background only once that has succeeded; a failure leaves the
  // choice as it was and shows a toast.
  const handleDeleteCustom = async ({ id, name }: BackgroundAsset) => {
    if (deletingId) return
    // Set before the await so that the busy state shows while the store works.
    setDeletingId(id)
    setError(null)
    const isDeleted = await deleteCustomAsset(id)
    setDeletingId(null)
    // Clearing is needed only if the deleted image is the one on show; deleting another leaves the
    // background alone.
    if (!isDeleted) showToast(`Could not delete "${name}".`, 'error')
    // The store sees to the home view's background by itself.
    else if (choice.scope !== 'home' && isShown(id)) choice.clear()
  }

  // Wraps the dropped file so that it takes the same path as the button, guard and error handling
  // included.
  const { isOver, dropProps } = useFileDrop((file) => void upload(() => uploadCustomFile(file)))

  return (
    <div className="grid gap-3">
      <div
        {...dropProps}
        className={cx(
          'grid justify-items-center rounded-xl border border-dashed px-4 py-5 text-center transition-colors',
          isOver ? 'border-accent bg-pick' : 'border-hairline bg-subtle hover:border-accent hover:bg-hover',
        )}
      >
        <IconTile icon={uploading ? Spinner : Upload} size="large" />
        <p role="status" className="mt-2 font-medium">
          {uploading ? 'Optimizing & saving image…' : 'Drop an image here or choose a file'}
        </p>
        <p className="mb-3 text-muted text-sm">JPG, PNG, or WebP · Up to 15 MB · Stored locally</p>
        <Button icon={ImagePlus} busy={uploading} onClick={() => void upload(pickAndUploadCustom)}>
          Choose Image…
        </Button>
      </div>
      {error && <Callout kind="error">{error}</Callout>}
      <section>
        <Caption as="h3" className="mb-2">
          Saved Uploads ({customAssets.length})
        </Caption>
        {customAssets.length === 0 && (
          <p className="text-pretty text-muted text-sm">
            No custom images yet. Uploaded photos can be reused across your Connection screen, Dashboards, and
            Vuzuveru.
          </p>
        )}
        <TileGrid>
          {customAssets.map((asset) => (
            <div key={asset.id} className="group relative min-w-0">
              <PictureTile
                label={asset.name}
                url={getServedBackgroundUrl(asset.id)}
                selected={isShown(asset.id)}
                onClick={() => choice.choose({ kind: 'custom', customAssetId: asset.id })}
              />
              <span className="absolute top-1 left-1 flex opacity-0 transition-opacity focus-within:opacity-100 group-hover:opacity-100">
                <IconButton
                  icon={Trash2}
                  label={`Delete ${asset.name}`}
                  variant="standard"
                  size="small"
                  busy={deletingId === asset.id}
                  onClick={() => void handleDeleteCustom(asset)}
                />
              </span>
            </div>
          ))}
        </TileGrid>
      </section>
    </div>
  )
}
