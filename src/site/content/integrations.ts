/*
 * Flattens the grouped integrations into one list, tags each entry with its group, and lets
 * findIntegration see only those not marked soon.
 */
import { INTEGRATION_GROUPS, type IntegrationEntry } from './integrationGroups'

const ALL_INTEGRATIONS = INTEGRATION_GROUPS.flatMap(({ group, items }) => items.map((item) => ({ ...item, group })))
export const ACTIVE_INTEGRATIONS = ALL_INTEGRATIONS.filter(({ soon }) => !soon)

export const findIntegration = (slug: string | undefined) => ACTIVE_INTEGRATIONS.find((one) => one.slug === slug)

/** Nothing for an entry that is only announced, or has no page. */
export function integrationHref({ soon, href, slug, how }: IntegrationEntry): string | undefined {
  if (soon) return undefined
  // An explicit href wins; the site's own page needs both a slug and a non-empty how.
  return href ?? (slug && how?.length ? `/integrations/${slug}` : undefined)
}
