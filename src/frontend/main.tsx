import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import '@/frontend/ui/theme.css'
import { App } from './app/App'
import { listenToBackEnd } from './app/listenToBackEnd'
import { startAppearance } from './appearance/startAppearance'
import { startShell } from './shell/startShell'
import { loadLeftQueries } from './state/unsavedQueries/leftQueriesStore'
import { useWorkbenchStore } from './state/workbench/workbenchStore'

// First the listening: what the back end says once the shell has started comes only once.
listenToBackEnd()
startShell()

/** Without it the first frame is laid out twice. */
const loadFont = () => document.fonts.load('13px "Inter Variable"').catch(() => {})

/** So that the first frame has the saved connections and the user's own look, not the page of a new user. */
const untilStarted = Promise.race([
  Promise.all([useWorkbenchStore.getState().bootstrap(), startAppearance(), loadLeftQueries(), loadFont()]),
  new Promise((resolve) => setTimeout(resolve, 500)),
])

const root = document.getElementById('root')
if (root)
  void untilStarted.then(() =>
    createRoot(root).render(
      <StrictMode>
        <App />
      </StrictMode>,
    ),
  )
