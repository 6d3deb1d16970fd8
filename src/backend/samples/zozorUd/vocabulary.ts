/*
 * Supplies the fixed words from which sample companies, orders and products are made up. Adding,
 * removing or moving an entry shifts the positions after it, and with them the generated rows.
 */
import { wordsOf } from '@/shared/wordsOf'

/** The order of these lists matters, because the rows pick from them by position. */

export const COMPANY_PREFIXES =
  wordsOf(`Northstar Harbour Redwood Meridian Summit Pacific Cascade Beacon Cobalt Keystone Vanguard Atlas Pinnacle
  Clearwater Crestline Ironwood Horizon Solstice Alder Sterling Evergreen Granite Heartland Bluewater
  Canyon Prairie Timberline Ridgeline Silverleaf Highland`)

export const COMPANY_SUFFIXES = wordsOf(
  'Logistics Systems BioTech Retail Financial Labs Health Energy Manufacturing Ventures Analytics Group',
)

/**
 * The repeats act as weights: an even pick by position gives Fulfilled four times in seven and
 * Cancelled once, about 14%.
 */
export const ORDER_STATUSES = [
  'Fulfilled',
  'Fulfilled',
  'Fulfilled',
  'Fulfilled',
  'Processing',
  'Pending',
  'Cancelled',
] as const

export const SEGMENTS = ['Enterprise', 'Mid-Market', 'SMB', 'Public Sector'] as const

/**
 * The ProductTargets sheet repeats these names, and a test compares it with the database.
 */
export const CATEGORIES = [
  'Analytics',
  'Cloud Storage',
  'Security',
  'Developer Tools',
  'Data Pipelines',
] as const

/**
 * The key type demands a list for each category. Names contain spaces and the lists run over
 * several lines, so they must be split at commas and trimmed.
 */
export const PRODUCT_BASES: Readonly<Record<(typeof CATEGORIES)[number], string>> = {
  Analytics: `Pulse BI, Signal Metrics, MetricLens, Forecast Studio, Cohort Engine, Executive View, KPI Cloud,
    Insight Pro, BoardCraft, TrendCore`,
  'Cloud Storage': `VaultStore, GlacierBox, LakeHouse, ArchiveGrid, BlockSync, ObjectStream, ColdTier, ReplicaVault,
    GeoBucket, EdgeDrive`,
  Security: `ZeroTrust Guard, CipherGate, AuditShield, KeyVault Pro, ThreatWatch, IdentityMesh, PolicyLock,
    ComplianceIQ, SentinelOps, TokenGuard`,
  'Developer Tools': `SchemaForge, QueryBench, API Craft, CLI Studio, TracePulse, BranchDB, MockHub, SDK Kit, LintFlow,
    DeployDock`,
  'Data Pipelines': `StreamFlow ETL, CDC Bridge, BatchRunner, AirSync, IngestPro, TransformX, EventMesh, ConnectorHub,
    DeltaPipe, SyncEngine`,
}
