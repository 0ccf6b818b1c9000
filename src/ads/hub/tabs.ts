/*
 * Names the hub's tabs once, so that the tab type, the labels and the reading of the address all
 * follow the same object.
 */
import { keysOf } from '@/core/collections'
import type { AdProjectRecord } from '../adProject'

export const ADS_HUB_TABS = {
  overview: 'Огляд',
  products: 'Товари',
  landings: 'Лендинги',
  creatives: 'Креативи',
  campaigns: 'Кампанії',
  results: 'Результати',
  settings: 'Налаштування',
}
export type AdsHubTab = keyof typeof ADS_HUB_TABS

export type Toast = (text: string, bad?: boolean) => void

/** What the frame gives to the body of every tab. */
export interface TabProps {
  go: (tab: AdsHubTab) => void
  toast: Toast
  onOpenProject: (project: AdProjectRecord) => void
  days: number
}

export function readAdsHubTab(hash = location.hash): AdsHubTab {
  // Takes only the first part after the prefix: #adshub/results/5 gives results. A hash that does
  // not match leaves the name undefined.
  const [, named] = /^#adshub\/([a-z]+)/.exec(hash) ?? []
  // An unknown or absent name opens the overview.
  return keysOf(ADS_HUB_TABS).find((key) => key === named) ?? 'overview'
}
