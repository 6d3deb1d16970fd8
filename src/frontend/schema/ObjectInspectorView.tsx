import { Database } from 'lucide-react'
import { ComingView } from '@/frontend/app/ComingView'

export const ObjectInspectorView = () => <ComingView icon={Database} title="Database Overview" />
