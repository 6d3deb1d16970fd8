import { ChartColumn } from 'lucide-react'
import { ComingView } from '@/frontend/app/ComingView'

export const InsightsView = () => <ComingView icon={ChartColumn} title="Vuzuveru" />
