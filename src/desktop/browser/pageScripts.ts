import { PAGE_KEY } from '@/bridge/protocol'

/** The function through which the page names an address to the shell. */
export const OPEN_URL_BINDING = 'tessarelOpenUrl'

/**
 * Reports the address of whatever would leave the page or open a second window, and opens nothing: a window that is
 * only closed afterwards shows for a moment. It listens last, so that a link which the page handles itself stays
 * the page's.
 */
export const linkGuard = `{
  window.open = (url = '') => {
    ${OPEN_URL_BINDING}(new URL(url, location.href).href)
    return null
  }
  const onClick = (event) => {
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement && node.href)
    if (!link || link.download || event.defaultPrevented || event.button === 2) return
    const wantsWindow = event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey || link.target === '_blank'
    if (!wantsWindow && link.origin === location.origin) return
    event.preventDefault()
    window.open(link.href)
  }
  addEventListener('click', onClick)
  addEventListener('auxclick', onClick)
}`

/**
 * The system can't be told the minimum size of an app window. One that is left smaller grows back, after a
 * pause so that a window still being dragged isn't fought over.
 */
export const keepMinimumSize = (width: number, height: number) => `{
  let timer
  const growLater = () => {
    clearTimeout(timer)
    timer = setTimeout(() => {
      const wanted = [Math.min(${width}, screen.availWidth), Math.min(${height}, screen.availHeight)]
      if (outerWidth < wanted[0] || outerHeight < wanted[1])
        resizeTo(Math.max(outerWidth, wanted[0]), Math.max(outerHeight, wanted[1]))
    }, 300)
  }
  addEventListener('resize', growLater)
  growLater()
}
`

/** The page needs it before its first request. */
export const storePageKey = (origin: string, key: string) =>
  `if (location.origin === '${origin}') localStorage.setItem('${PAGE_KEY}', '${key}')`
