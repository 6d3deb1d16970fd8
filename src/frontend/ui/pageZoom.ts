/**
 * The View menu zooms the whole page. Pointers and measured boxes then count the pixels of the window, styles those
 * of the page: divide by this to go from one to the other.
 */
export const pageZoom = () => document.documentElement.currentCSSZoom
