/*
 * Replaces the page once the back end is gone, and lists the SQL texts that aren't saved so that
 * they can still be read. The texts come from the store in the page's memory, so showing them
 * needs no request.
 */
import { Unplug } from 'lucide-react'
import { SqlBlock } from '@/frontend/common/sql/SqlBlock'
import { holdsUnsavedText } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { APP_BRANDING } from '@/shared/app/branding'

const UnsavedTexts = () => {
  // Read once per render without subscribing, so later changes in the store don't update this
  // list.
  const texts = useWorkbenchStore.getState().sqlTabs.filter(holdsUnsavedText)
  // Without unsaved texts, the note about the next start is left out too.
  if (texts.length === 0) return null
  return (
    <section className="mx-auto grid w-full max-w-2xl gap-3 px-6 pb-8">
      <p className="text-center text-secondary">
        Not saved yet. The next start offers it again, but for the last second of typing.
      </p>
      {texts.map(({ id, title, sql }) => (
        <div key={id} className="grid gap-1">
          <strong className="font-semibold">{title}</strong>
          <SqlBlock label={title}>{sql}</SqlBlock>
        </div>
      ))}
    </section>
  )
}

/** Only seen in an ordinary browser: the program's own window closes with the program. */
export const BackEndLost = () => (
  <div role="alert" className="flex h-full overflow-y-auto bg-surface">
    <div className="m-auto w-full">
      <EmptyState icon={Unplug} title={`${APP_BRANDING.productName} has ended`} titleAs="h1">
        Start it again and open the address that it prints.
      </EmptyState>
      <UnsavedTexts />
    </div>
  </div>
)
