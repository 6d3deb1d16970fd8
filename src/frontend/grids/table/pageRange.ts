interface Page {
  page: number
  /** The rows on a page; 0: all. */
  limit: number
  loaded: number
  total: number
}

/** Which rows of the table a page holds, counted from 1, and how many pages there are. */
export const pageRange = ({ page, limit, loaded, total }: Page) => {
  const before = limit === 0 ? 0 : (page - 1) * limit
  return {
    first: loaded === 0 ? 0 : before + 1,
    last: loaded === 0 ? 0 : before + loaded,
    pageCount: limit === 0 ? 1 : Math.max(1, Math.ceil(total / limit)),
  }
}
