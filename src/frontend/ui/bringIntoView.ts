/** As a `ref`, for what appears where it may be out of sight. */
export const bringIntoView = (element: Element | null) => element?.scrollIntoView({ block: 'nearest' })
