import { Check, ChevronUp, Sparkles } from 'lucide-react'
import { useEffect, useLayoutEffect, useRef } from 'react'
import { hasFoot, isDockedAiOpen } from '@/frontend/state/workbench/shownView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { reserveCorner } from '@/frontend/ui/cornerRoom'
import { cx } from '@/frontend/ui/cx'
import { useOnboardingStore } from './onboardingStore'
import { ALL_DONE, QuickstartPanel } from './quickstart/QuickstartPanel'
import { listDoneSteps, QUICKSTART_STEPS } from './quickstart/quickstartSteps'
import { useCelebration } from './quickstart/useCelebration'

/** In pixels from the bottom edge. */
const MARGIN = 16
const FOOT_HEIGHT = 32
/** The pill's height and the gap above it. */
const PILL_ROOM = 52

/** Floats in the corner of the workspace, clear of a view's foot and of the assistant. */
export const QuickstartGuidePill = () => {
  const completed = useOnboardingStore((state) => state.progress.completedChecklistSteps)
  const isExpanded = useOnboardingStore((state) => state.quickstartExpanded)
  const { setQuickstartExpanded } = useOnboardingStore.getState()
  const databaseName = useWorkbenchStore((state) => state.catalog?.databaseName)
  const bottom = useWorkbenchStore((state) => MARGIN + (hasFoot(state) ? FOOT_HEIGHT : 0))
  const isAiDocked = useWorkbenchStore(isDockedAiOpen)
  const done = listDoneSteps(completed, databaseName)
  const isComplete = done.length === QUICKSTART_STEPS.length
  const celebration = useCelebration(isComplete)
  const pill = useRef<HTMLButtonElement>(null)

  useEffect(() => {
    if (!isExpanded) return
    const collapse = ({ key }: KeyboardEvent) => {
      if (key !== 'Escape') return
      if (pill.current?.parentElement?.contains(document.activeElement)) pill.current.focus()
      setQuickstartExpanded(false)
    }
    window.addEventListener('keydown', collapse)
    return () => window.removeEventListener('keydown', collapse)
  }, [isExpanded, setQuickstartExpanded])

  useLayoutEffect(() => reserveCorner(PILL_ROOM), [])

  const minimize = () => {
    setQuickstartExpanded(false)
    pill.current?.focus()
  }
  return (
    <div
      style={{ bottom: `calc(${bottom}px + var(--corner-lift, 0px))` }}
      className={cx(
        'pointer-events-none absolute z-30 flex flex-col-reverse items-end gap-2 transition-[opacity,translate,right,bottom] duration-300',
        isAiDocked ? 'right-[calc(min(400px,50%)+16px)]' : 'right-4',
        celebration === 'fading' && 'translate-y-2 opacity-0',
      )}
    >
      <button
        ref={pill}
        type="button"
        aria-haspopup="dialog"
        aria-expanded={isExpanded}
        onClick={() => setQuickstartExpanded(!isExpanded)}
        className={cx(
          'pointer-events-auto flex h-8 items-center gap-1.5 whitespace-nowrap rounded-full border px-3 font-medium text-sm tabular-nums shadow-float transition-colors',
          celebration === 'none'
            ? 'border-hairline bg-surface hover:bg-surface-hover aria-expanded:border-accent'
            : 'border-mint-fg/30 bg-mint text-mint-fg',
        )}
      >
        {isComplete ? <Check className="text-mint-fg" /> : <Sparkles className="text-warm" />}
        {celebration === 'none' ? (
          <>
            Quickstart · {done.length}/{QUICKSTART_STEPS.length}
            <ChevronUp
              className={cx('-mr-0.5 text-muted transition-transform', isExpanded && 'rotate-180')}
            />
          </>
        ) : (
          ALL_DONE
        )}
      </button>
      {isExpanded && <QuickstartPanel done={done} onMinimize={minimize} />}
    </div>
  )
}
