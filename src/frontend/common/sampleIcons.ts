/*
 * Gives the Lucide icon that belongs to the icon key of a sample pack.
 */
import {
  Building2,
  Cloud,
  Factory,
  GraduationCap,
  HeartPulse,
  Hotel,
  Landmark,
  Megaphone,
  RadioTower,
  ShieldCheck,
  ShoppingBag,
  Sparkles,
  Truck,
  Tv,
  Users,
  Zap,
} from 'lucide-react'
import type { Icon } from '@/frontend/ui/icon'
import type { SamplePackIconKey } from '@/shared/samples/samplePackSummary'

/**
 * The `Record` type demands an entry for each `SamplePackIconKey`, so a key added there fails the
 * type check until it has an icon here.
 */
const ICON_BY_KEY: Record<SamplePackIconKey, Icon> = {
  sparkles: Sparkles,
  'shopping-bag': ShoppingBag,
  cloud: Cloud,
  megaphone: Megaphone,
  landmark: Landmark,
  'shield-check': ShieldCheck,
  users: Users,
  factory: Factory,
  truck: Truck,
  'building-2': Building2,
  'heart-pulse': HeartPulse,
  zap: Zap,
  'graduation-cap': GraduationCap,
  hotel: Hotel,
  tv: Tv,
  'radio-tower': RadioTower,
}

export const getSampleIndustryIcon = (iconKey: SamplePackIconKey): Icon => ICON_BY_KEY[iconKey]
