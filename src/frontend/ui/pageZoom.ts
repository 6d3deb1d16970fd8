/**
 * The View menu zooms the whole page. Pointer positions and measured boxes are then in pixels of the window,
 * styles in pixels of the page. Divide the former by this to get the latter.
 */
export const pageZoom = () => document.documentElement.currentCSSZoom
