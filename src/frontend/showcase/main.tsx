import { createRoot } from 'react-dom/client'
import '@/frontend/ui/theme.css'
import { KitPage } from './KitPage'

const root = document.getElementById('root')
if (root) createRoot(root).render(<KitPage />)
