import { at } from '@/core/api/contract'
import { adsJsonBody, landingFetchJson } from '../adsRequests'
import type { LandingConfig } from '../landingConfig'

/** Not through the cache: an editor that began with an older draft would save it over the newer one. */
export const readLanding = (project: number) => landingFetchJson(at('/api/ads/projects/:id/landing', { id: project }))
export const readDraft = async (project: number) => (await readLanding(project)).draft_config

export const putDraft = (project: number, config: LandingConfig) =>
  landingFetchJson(at('/api/ads/projects/:id/landing/draft', { id: project }), adsJsonBody('PUT', { config }))

// What an answer leaves out of the new state, the landing itself tells: the work is done, and must not look failed.

export async function generateDraft(project: number, template?: string) {
  const address = at('/api/ads/projects/:id/landing/generate', { id: project })
  const made = await landingFetchJson(address, adsJsonBody('POST', { template }))
  return made.draft_config ? made : { ...(await readLanding(project)), ...made }
}

export async function publishDraft(project: number) {
  const address = at('/api/ads/projects/:id/landing/publish', { id: project })
  const published = await landingFetchJson(address, adsJsonBody('POST'))
  return published.public_url ? published : readLanding(project).catch(() => published)
}
