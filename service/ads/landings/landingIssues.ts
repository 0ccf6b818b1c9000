/*
 * Runs the brand and the text of each enabled section through textIssues, and tags what it finds
 * with the section it came from.
 */
import type { ModerationIssue } from '@/ads/adProject'
import type { LandingConfig } from '@/ads/landingConfig'
import { textIssues } from '../moderation'

/**
 * Keys gather on the way down, so a string at items[0].a is reported as "items.0.a"; numbers,
 * booleans and null give no issues.
 */
function issuesIn(value: unknown, path: string[]): ModerationIssue[] {
  if (typeof value === 'string') return textIssues(value, path.join('.'))
  if (typeof value !== 'object' || value === null) return []
  return Object.entries(value).flatMap(([key, part]) => issuesIn(part, [...path, key]))
}

/** Of what a buyer would read: a hidden block stops no publication. */
export const landingIssues = ({ brand = '', sections = [] }: LandingConfig): ModerationIssue[] => [
  ...textIssues(brand, 'brand').map((issue) => ({ ...issue, section_type: 'brand' })),
  ...sections
    .filter(({ enabled }) => enabled)
    .flatMap(({ id, type, content }) =>
      issuesIn(content, []).map((issue) => ({ ...issue, section_id: id, section_type: type })),
    ),
]
