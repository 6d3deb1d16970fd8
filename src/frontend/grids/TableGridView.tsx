import { Table2 } from 'lucide-react'
import { ComingView } from '@/frontend/app/ComingView'

export const TableGridView = () => <ComingView icon={Table2} title="Table data" />
