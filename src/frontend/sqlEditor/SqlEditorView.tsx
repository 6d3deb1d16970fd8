import { CodeXml } from 'lucide-react'
import { ComingView } from '@/frontend/app/ComingView'

export const SqlEditorView = () => <ComingView icon={CodeXml} title="SQL Editor" />
