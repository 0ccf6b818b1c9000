/*
 * Turns entries of the guide into page blocks: a heading, a description and, if known, where to
 * find the feature.
 */
import { FEATURE_ENTRIES } from '@/assistant/featureTable'
import type { Block } from '../prose/blocks'

/** Pages name the guide's entries by the beginning of their titles. */
export const findFeature = (beginning: string) => FEATURE_ENTRIES.find(({ title }) => title.startsWith(beginning))

/**
 * A beginning that matches no title is dropped silently, so renaming an entry can remove it from
 * pages. Order follows `beginnings`.
 */
export const featureBlocks = (beginnings: readonly string[], kind: 'h2' | 'h3'): Block[] =>
  beginnings
    .flatMap((beginning) => findFeature(beginning) ?? [])
    .flatMap(({ title, desc, where }): Block[] => [
      { kind, text: title },
      { kind: 'paragraph', text: desc },
      ...(where ? [{ kind: 'note', text: `Де в Kordyx: ${where}` } as const] : []),
    ])
