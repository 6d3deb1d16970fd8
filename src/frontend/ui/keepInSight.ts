/** So much of the neighbours stays in sight beside the tab. */
const PEEK = 28

/**
 * Scrolls the strip around a tab as little as it takes, now and whenever something changes its width.
 * `scrollIntoView` would move the page around the strip too. Answers what ends it.
 */
export const keepInSight = (tab: HTMLElement) => {
  const strip = tab.parentElement
  if (!strip) return
  const observer = new ResizeObserver(() => {
    const { offsetLeft: start, offsetWidth: width } = tab
    const least = start + width + PEEK - strip.clientWidth
    strip.scrollLeft = Math.min(start - PEEK, Math.max(strip.scrollLeft, least))
  })
  for (const element of [strip, ...strip.children]) observer.observe(element)
  return () => observer.disconnect()
}
