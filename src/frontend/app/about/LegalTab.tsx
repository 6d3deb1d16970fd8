/*
 * Lays out the legal texts as titled paragraphs, with the app ID at the foot. Names and ID come
 * from the shared branding, and the privacy paragraph alone changes at run time, with the presence
 * of a keychain.
 */
import { Shield } from 'lucide-react'
import type { ReactNode } from 'react'
import { useHasKeychain } from '@/frontend/state/useHasKeychain'
import { APP_BRANDING } from '@/shared/app/branding'

const { productName, appId, publisher } = APP_BRANDING

/**
 * The colon after the title is added here, so callers pass the title without one. The text can be
 * selected for copying.
 */
const Notice = ({ title, children }: { title: string; children: ReactNode }) => (
  <p className="select-text text-secondary text-sm leading-4.5">
    <strong className="font-semibold text-strong">{title}:</strong> {children}
  </p>
)

/**
 * The keychain hook is called inside the markup, which works because it runs on every render;
 * moved behind a condition it would break React's order of hooks. The explicit space after the
 * chosen sentence is needed because JSX drops the line break there, and the next sentence would
 * otherwise follow without a gap.
 */
export const LegalTab = () => (
  <>
    <h3 className="flex items-center gap-2 font-semibold text-lg">
      <Shield className="size-4 text-accent" /> Independence & Legal Notice
    </h3>
    <Notice title="Independent Software">
      {productName} is an independent desktop application developed solely by {publisher.authorName},{' '}
      {publisher.companyName}. It is not affiliated with, endorsed by, or sponsored by Microsoft Corporation,
      Oracle Corporation, the PostgreSQL Global Development Group, or any database vendor.
    </Notice>
    <Notice title="Local-First Privacy">
      {useHasKeychain()
        ? 'All database credentials are encrypted locally in your operating system Keychain.'
        : 'Database passwords are never stored: this computer has no keychain to encrypt them.'}{' '}
      Zero telemetry is collected, and AI assistance transmits schema metadata only — never customer row data.
    </Notice>
    <Notice title="Visual Analytics, Exports & Map Data">
      Charts are drawn by Apache ECharts (Apache-2.0), the query canvas by @xyflow/react (MIT), and PowerPoint
      slides are written by PptxGenJS (MIT). Offline map boundaries and centroids come from Natural Earth & US
      Census Bureau (Public Domain), GeoNames (CC-BY-4.0), clustered and converted with Supercluster and
      TopoJSON (ISC). Optional, opt-in street basemaps are drawn by MapLibre GL JS (BSD-3-Clause) from
      OpenFreeMap & OpenStreetMap contributors (ODbL).
    </Notice>
    <p className="mt-auto select-text border-line border-t pt-3 font-mono text-muted text-xs dark:border-hairline">
      App ID: {appId} · Open-source libraries licensed under MIT / Apache-2.0 / ISC / BSD-3-Clause.
    </p>
  </>
)
