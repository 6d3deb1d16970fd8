/*
 * Shows an alert with the error's message in place of its children once one of them throws while
 * rendering. React hands the error to the static method, the state it returns makes render choose
 * the fallback, and Try Again clears that state so the children are rendered anew.
 */
import { CircleAlert } from 'lucide-react'
import { Component, type ReactNode } from 'react'
import { Button } from '@/frontend/ui/Button'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { extractErrorMessage } from '@/shared/errorMessage'

/**
 * The message sits inside an object so that an error with an empty message still counts as a
 * failure: render tests the object, not the text.
 */
type State = { failure: null } | { failure: { message: string } }

/** A view that fails takes neither the window with it nor the work in the other views. */
export class ViewBoundary extends Component<{ children: ReactNode }, State> {
  override state: State = { failure: null }

  static getDerivedStateFromError(error: unknown): State {
    return { failure: { message: extractErrorMessage(error) } }
  }

  override render() {
    const { failure } = this.state
    if (!failure) return this.props.children
    return (
      <div role="alert" className="h-full">
        <EmptyState
          icon={CircleAlert}
          title="This view could not be shown"
          actions={<Button onClick={() => this.setState({ failure: null })}>Try Again</Button>}
        >
          {failure.message}
        </EmptyState>
      </div>
    )
  }
}
