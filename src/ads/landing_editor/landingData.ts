import { adsJsonBody, landingFetchJson } from '../adsRequests'
import type { LandingCheck, LandingConfig, LandingState } from '../landingConfig'

const addressOf = (project: number) => `/api/ads/projects/${project}/landing`

export type SavedDraft = LandingCheck & { preview_url?: string }
type GeneratedDraft = SavedDraft & { draft_config: LandingConfig; ai?: { used_ai?: boolean } }
type Publication = LandingCheck & { published_at: string; public_url: string }

/** Not through the cache: an editor that began with an older draft would save it over the newer one. */
export const readLanding = (project: number) => landingFetchJson<LandingState>(addressOf(project))

export const putDraft = (project: number, config: LandingConfig) =>
  landingFetchJson<SavedDraft>(`${addressOf(project)}/draft`, adsJsonBody('PUT', { config }))

export const generateDraft = (project: number, template?: string) =>
  landingFetchJson<GeneratedDraft>(`${addressOf(project)}/generate`, adsJsonBody('POST', { template }))

export const publishDraft = (project: number) =>
  landingFetchJson<Publication>(`${addressOf(project)}/publish`, adsJsonBody('POST'))
