/** As a `ref`, for what appears where it may be out of sight. Newer browsers return a promise, which React can't use. */
export const bringIntoView = (element: Element | null) => void element?.scrollIntoView({ block: 'nearest' })
