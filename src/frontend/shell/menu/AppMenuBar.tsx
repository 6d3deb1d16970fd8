/*
 * Turns the menus held in the app menu store into menu bar entries and runs the chosen one through
 * runMenuItem.
 */
import { MenuBar } from '@/frontend/ui/overlay/MenuBar'
import { toast } from '@/frontend/ui/overlay/toast'
import { extractErrorMessage } from '@/shared/errorMessage'
import { runMenuItem, useAppMenu } from './appMenuStore'

/** File, Edit, View … : an app window has no menu of its own. A narrow one has them in one. */
export const AppMenuBar = () => {
  const menus = useAppMenu().map(({ label, items }) => ({
    kind: 'menu' as const,
    label,
    entries: items.map((item) =>
      item.kind === 'separator'
        ? item
        : {
            label: item.label,
            shortcut: item.shortcut,
            onSelect: async () => {
              try {
                // Awaited within the try, or a rejected command would slip past the catch and show
                // no toast.
                await runMenuItem(item)
              } catch (error) {
                toast.error(`${item.label} failed.`, { detail: extractErrorMessage(error) })
              }
            },
          },
    ),
  }))
  // Both bars are rendered and the container's width hides one by CSS, so no resize listener is
  // needed.
  return (
    <>
      <MenuBar menus={menus} className="@max-xl:hidden" />
      <MenuBar menus={[{ label: 'Menu', entries: menus }]} className="@min-xl:hidden" />
    </>
  )
}
