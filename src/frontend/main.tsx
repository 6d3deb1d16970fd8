import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import '@/frontend/ui/theme.css'
import { App } from './app/App'
import { listenToBackEnd } from './app/listenToBackEnd'
import { startAppearance } from './appearance/startAppearance'
import { sharePreferences } from './shell/sharePreferences'
import { startShell } from './shell/startShell'
import { workbench } from './shell/workbench'
import { loadLeftQueries } from './state/unsavedQueries/leftQueriesStore'
import { useWorkbenchStore } from './state/workbench/workbenchStore'

const start = async () => {
  // Listen first: the back end sends its messages only once, as soon as the shell has started.
  listenToBackEnd()
  startShell()
  // So that the first frame has the saved connections and the user's own look, not the page of a new user.
  await Promise.race([
    Promise.all([
      useWorkbenchStore.getState().bootstrap(),
      startAppearance(),
      loadLeftQueries(),
      // Without it the first frame is laid out twice.
      document.fonts.load('13px "Inter Variable"').catch(() => {}),
    ]),
    new Promise((resolve) => setTimeout(resolve, 500)),
  ])
  const root = document.getElementById('root')
  if (root)
    createRoot(root).render(
      <StrictMode>
        <App />
      </StrictMode>,
    )
}

window.workbench = workbench

// Every store has read its preferences by now. The browser notes the line that asks for a connection or a font: in the
// page's own body, it would parse the whole script again to find it.
queueMicrotask(async () => {
  const isCurrent = await sharePreferences().catch(() => true)
  if (isCurrent) await start()
  else location.reload()
})
