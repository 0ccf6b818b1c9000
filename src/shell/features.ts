import type { FeatureEntry } from '@/core/shell'

interface FeatureTable {
  FEATURE_ENTRIES: readonly FeatureEntry[]
  guideSectionOf: (entry: FeatureEntry) => string
}

/** The table of features, for the command palette. */
export const FEATURES: { load?: () => Promise<FeatureTable> } = {}
