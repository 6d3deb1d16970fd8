import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import '@/frontend/ui/theme.css'
import { App } from './app/App'
import { startShell } from './shell/startShell'

startShell()

const root = document.getElementById('root')
if (root)
  createRoot(root).render(
    <StrictMode>
      <App />
    </StrictMode>,
  )
