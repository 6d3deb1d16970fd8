import { createRoot } from 'react-dom/client'
import '@/frontend/ui/theme.css'

const root = document.getElementById('root')
if (root) createRoot(root).render(<p>Tessarel</p>)
