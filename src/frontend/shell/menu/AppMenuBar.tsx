import { MenuBar } from '@/frontend/ui/overlay/MenuBar'
import { toast } from '@/frontend/ui/overlay/toast'
import { extractErrorMessage } from '@/shared/errorMessage'
import { runMenuItem, useAppMenu } from './appMenuStore'

/** File, Edit, View … : an app window has no menu of its own. */
export const AppMenuBar = () => {
  const menus = useAppMenu()
  return (
    <MenuBar
      menus={menus.map(({ label, items }) => ({
        label,
        entries: items.map((item) =>
          item.kind === 'separator'
            ? item
            : {
                label: item.label,
                ...(item.shortcut ? { shortcut: item.shortcut } : {}),
                onSelect: async () => {
                  try {
                    await runMenuItem(item)
                  } catch (error) {
                    toast.error(`${item.label} failed.`, { detail: extractErrorMessage(error) })
                  }
                },
              },
        ),
      }))}
    />
  )
}
