import { type RefObject, useDeferredValue, useEffect, useRef, useState } from 'react'
import { LibraryToolbar } from '@/frontend/library/header/LibraryToolbar'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { isEditableTarget } from '@/frontend/shell/isEditableTarget'
import { useLayers } from '@/frontend/ui/overlay/layers'
import { CategoryContents, type CategoryContentsProps } from './CategoryContents'

/** A slash goes to the search, Escape drops the selection. Fields, menus and dialogs keep their keys. */
const useLibraryKeys = (searchField: RefObject<HTMLInputElement | null>): void => {
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      const isCovered = useLayers.getState().some(({ kind }) => kind !== 'panel')
      if (isCovered || event.defaultPrevented || isEditableTarget(event.target)) return
      if (event.key === 'Escape') useLibraryStore.getState().clearSelection()
      if (event.key !== '/' || event.ctrlKey || event.metaKey || event.altKey) return
      event.preventDefault()
      searchField.current?.focus()
      searchField.current?.select()
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [searchField])
}

/** The text of the search, which another view may have typed for it. */
const useSearchText = () => {
  const handedOver = useLibraryStore((state) => state.initialSearchQuery)
  const [text, setText] = useState(handedOver)
  useEffect(() => {
    if (!handedOver) return
    setText(handedOver)
    useLibraryStore.getState().consumeInitialSearchQuery()
  }, [handedOver])
  return [text, setText] as const
}

/** One category with its search. Another category gets another pane, and so begins without one. */
export const CategoryPane = (props: Omit<CategoryContentsProps, 'searchText' | 'onSearch'>) => {
  const [searchText, setSearchText] = useSearchText()
  const searchField = useRef<HTMLInputElement>(null)
  useLibraryKeys(searchField)
  return (
    <>
      <LibraryToolbar
        shown={props.shown}
        searchField={searchField}
        searchText={searchText}
        onSearch={setSearchText}
      />
      <CategoryContents {...props} searchText={useDeferredValue(searchText)} onSearch={setSearchText} />
    </>
  )
}
