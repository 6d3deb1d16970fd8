import { useEffect } from 'react'
import { useThemeStore } from '@/frontend/appearance/themeStore'
import { FirstLaunchView } from '@/frontend/navigation/FirstLaunchView'
import { useBackEndStore } from '@/frontend/shell/backEndStore'
import { FileDialogs } from '@/frontend/shell/fileDialog/FileDialogs'
import { Confirmations } from '@/frontend/ui/overlay/Confirmations'
import { Toasts } from '@/frontend/ui/overlay/Toasts'
import { BackEndLost } from './BackEndLost'
import { listenToMenu } from './listenToMenu'
import { TitleBar } from './TitleBar'

export const App = () => {
  const isLost = useBackEndStore((state) => state.isLost)
  useEffect(listenToMenu, [])
  useEffect(() => useThemeStore.getState().initTheme(), [])
  if (isLost) return <BackEndLost />
  return (
    <div className="grid h-full grid-cols-[minmax(0,1fr)] grid-rows-[48px_minmax(0,1fr)]">
      <TitleBar />
      <main className="mx-2.5 mb-2.5 overflow-hidden rounded-2xl border border-hairline bg-surface shadow-card">
        <FirstLaunchView />
      </main>
      <FileDialogs />
      <Confirmations />
      <Toasts />
    </div>
  )
}
