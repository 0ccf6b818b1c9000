import type { FeatureEntry } from '@/core/shell'

interface FeatureTable {
  FEATURE_ENTRIES: readonly FeatureEntry[]
  guideSectionOf: (entry: FeatureEntry) => string
}

/** The table of features, for the command palette and the public pages: a bundle of its own. */
export const FEATURES = { load: (): Promise<FeatureTable> => import('@/assistant/featureTable') }
