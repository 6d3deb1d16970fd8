/*
 * Shows the kit's examples as titled sections, once for each theme in view. The theme list is the
 * page's one piece of state: the URL hash seeds it and the buttons replace it. The example files
 * import only a type from here, so the imports form no cycle at run time.
 */
import { type ReactNode, useState } from 'react'
import { controlExamples } from './controlExamples'
import { overlayExamples } from './overlayExamples'

export interface KitExample {
  title: string
  /** Given the whole width instead of a column. */
  wide?: boolean
  /**
   * Drawn as a component, so it may use hooks; with both themes in view each copy keeps its own
   * state.
   */
  show: () => ReactNode
}

const examples = [...controlExamples, ...overlayExamples]

/** Every control of the kit in all its states, in one theme or in both side by side. */
export const KitPage = () => {
  // The hash counts on the first render only: `#both` gives two columns, `#dark` one dark,
  // anything else one light.
  const [themes, setThemes] = useState<string[]>(
    location.hash === '#both' ? ['light', 'dark'] : [location.hash === '#dark' ? 'dark' : 'light'],
  )
  // The navigation lies outside the themed columns and takes its theme from the root: light when
  // both are shown.
  document.documentElement.dataset.theme = themes[0]
  return (
    <div className="grid h-full grid-rows-[40px_1fr]">
      <nav className="flex items-center gap-3 px-5">
        <strong>Tessarel kit</strong>
        {[['light'], ['dark'], ['light', 'dark']].map((choice) => (
          <button
            type="button"
            key={choice.join()}
            className="text-secondary underline"
            onClick={() => setThemes(choice)}
          >
            {choice.join(' and ')}
          </button>
        ))}
      </nav>
      <div className="flex min-h-0 overflow-auto">
        {themes.map((theme) => (
          <div key={theme} data-theme={theme} className="flex-1 bg-surface p-6 text-strong">
            <div className="grid grid-cols-[repeat(auto-fill,minmax(340px,1fr))] gap-x-8 gap-y-7">
              {examples.map(({ title, wide, show: Show }) => (
                <section key={title} className={wide ? 'col-span-full' : ''}>
                  <h2 className="mb-2 font-semibold text-muted text-xs">{title}</h2>
                  <Show />
                </section>
              ))}
            </div>
          </div>
        ))}
      </div>
    </div>
  )
}
