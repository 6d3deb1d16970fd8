/** So much of the neighbours stays in sight beside the tab. */
const PEEK = 28

/** Scrolls the strip around a tab as little as it takes. `scrollIntoView` would move the page around it too. */
export const revealTab = (tab: HTMLElement) => {
  const track = tab.parentElement
  if (!track) return
  const { offsetLeft: start, offsetWidth: width } = tab
  const least = start + width + PEEK - track.clientWidth
  track.scrollLeft = Math.min(start - PEEK, Math.max(track.scrollLeft, least))
}
