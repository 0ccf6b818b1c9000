import { at } from '@/core/api/contract'
import { adsJsonBody, landingFetchJson } from '../adsRequests'
import type { LandingConfig } from '../landingConfig'

/** Not through the cache: an editor that began with an older draft would save it over the newer one. */
export const readLanding = (project: number) => landingFetchJson(at('/api/ads/projects/:id/landing', { id: project }))

export const putDraft = (project: number, config: LandingConfig) =>
  landingFetchJson(at('/api/ads/projects/:id/landing/draft', { id: project }), adsJsonBody('PUT', { config }))

export const generateDraft = (project: number, template?: string) =>
  landingFetchJson(at('/api/ads/projects/:id/landing/generate', { id: project }), adsJsonBody('POST', { template }))

export const publishDraft = (project: number) =>
  landingFetchJson(at('/api/ads/projects/:id/landing/publish', { id: project }), adsJsonBody('POST'))
