/*
 * Asks the workbench for updates and shows the spinner, a new release, a confirmation or a
 * failure. An undefined answer is the one sign that a check is under way: the dialog starts with
 * it, Check Again returns to it, and the effect responds by sending a request. A rejected request
 * becomes an ordinary failed answer, so the spinner gives way in that case too.
 */
import { CircleAlert, Download, ExternalLink, RefreshCw, Sparkles } from 'lucide-react'
import { useEffect, useState } from 'react'
import { workbench } from '@/frontend/shell/workbench'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { Caption } from '@/frontend/ui/Caption'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { Spinner } from '@/frontend/ui/Spinner'
import { APP_BRANDING } from '@/shared/app/branding'
import type { UpdateCheckResult } from '@/shared/app/updateCheckResult'
import { DOWNLOAD_PAGE_URL, SITE_NAME } from '@/shared/app/updateSite'
import { extractErrorMessage } from '@/shared/errorMessage'
import { openLink } from './openLink'

/**
 * Just the successful branch of the shared result, so its fields can be passed on as the props of
 * NewRelease.
 */
type Release = Extract<UpdateCheckResult, { ok: true }>
type Answer = Release | { ok: false; error: string }

const { productName, version } = APP_BRANDING

/**
 * A rejection is turned into the shape of a failed answer. Without that, the answer would stay
 * undefined and the spinner would go on. An error that yields an empty message gets the fixed
 * sentence instead.
 */
const runCheck = (): Promise<Answer> =>
  workbench.app.checkForUpdates().catch((error: unknown) => ({
    ok: false,
    error: extractErrorMessage(error) || 'Could not check for updates.',
  }))

const Checking = () => (
  <div role="status" className="grid justify-items-center py-2">
    <Spinner className="mb-2 size-5 text-accent" />
    Checking {SITE_NAME} for updates…
    <span className="text-muted text-sm">Installed version: v{version}</span>
  </div>
)

/**
 * The text of a note is also its React key, so repeated notes are dropped first: "A", "B", "A" is
 * listed as "A", "B". With no notes the whole section is left out, and without a release date the
 * sentence ends after the installed version.
 */
const NewRelease = ({
  latestVersion,
  currentVersion,
  releaseDate,
  releaseNotes,
  downloadUrl,
  downloadLabel,
}: Release) => (
  <>
    <Callout kind="info" icon={Sparkles} title={`${productName} v${latestVersion} is available!`}>
      <p>
        You currently have v{currentVersion}
        {releaseDate && ` · Released ${releaseDate}`}.
      </p>
    </Callout>
    {releaseNotes.length > 0 && (
      <section className="rounded-lg border border-line bg-subtle px-3 py-2">
        <Caption as="h3">What's New</Caption>
        <ul className="mt-1 max-h-48 select-text list-disc overflow-y-auto pl-4.5 wrap-anywhere marker:text-muted">
          {[...new Set(releaseNotes)].map((note) => (
            <li key={note}>{note}</li>
          ))}
        </ul>
      </section>
    )}
    <Button variant="primary" icon={Download} onClick={() => void openLink(downloadUrl)}>
      {downloadLabel}
    </Button>
  </>
)

/**
 * The failure is handled first, which narrows the answer to a release for the rest. The fallback
 * text covers a check that resolved as failed with an empty error, since runCheck fills in a
 * message only for rejections.
 */
const Result = ({ answer }: { answer: Answer }) => {
  if (!answer.ok)
    return (
      <>
        <Callout kind="warning" icon={CircleAlert} title="Couldn't check for updates">
          <p>{answer.error || 'Please check your internet connection and try again.'}</p>
        </Callout>
        <Button
          variant="soft"
          icon={ExternalLink}
          className="w-fit"
          onClick={() => void openLink(DOWNLOAD_PAGE_URL)}
        >
          Visit {SITE_NAME}
        </Button>
      </>
    )
  if (answer.updateAvailable) return <NewRelease {...answer} />
  return (
    <Callout kind="success" title="You're up to date!">
      <p>
        {productName} v{answer.currentVersion} is the latest release.
      </p>
    </Callout>
  )
}

/** Checks as soon as it opens. The program itself downloads and installs nothing. */
export const CheckForUpdatesModal = ({ onClose }: { onClose: () => void }) => {
  const [answer, setAnswer] = useState<Answer>()
  const isChecking = answer === undefined
  // Depends on the flag and not on the answer. Check Again turns it from false to true, which
  // sends one new request; the arriving answer turns it back to false, and the effect then runs
  // without doing anything.
  useEffect(() => {
    if (isChecking) void runCheck().then(setAnswer)
  }, [isChecking])
  return (
    <Dialog
      size="sm"
      icon={RefreshCw}
      title="Check for Updates"
      closeLabel="Close Check for Updates"
      cancel={null}
      submit={{ label: 'Done', run: onClose }}
      footer={
        <Button icon={RefreshCw} busy={isChecking} onClick={() => setAnswer(undefined)}>
          Check Again
        </Button>
      }
      onClose={onClose}
    >
      <div className="grid grid-cols-1 gap-3">{answer ? <Result answer={answer} /> : <Checking />}</div>
    </Dialog>
  )
}
