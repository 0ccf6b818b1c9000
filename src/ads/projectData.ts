import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import type { AdCandidateRecord, AdProjectRecord, AdSettingsRecord } from './adProject'
import { adsFetchJson, adsJsonBody } from './adsRequests'
import type { LandingTemplate, LandingTemplateSchema } from './landingConfig'

const PROJECTS = '/api/ads/projects'
const SETTINGS = '/api/ads/settings'

export const useAdProjects = (isPolled = false) =>
  useRead<{ items: AdProjectRecord[] }>(PROJECTS, isPolled ? { refreshInterval: 60_000 } : { revalidateOnFocus: false })

export const refreshAdProjects = () => refreshKeys(PROJECTS, '/api/adshub/overview')
export const readAdProject = (id: number) => adsFetchJson<AdProjectRecord>(`${PROJECTS}/${id}`)

export async function createAdProject({ marketplace, id }: { marketplace: string; id: number }) {
  const body = { product_marketplace: marketplace, product_id: id }
  const project = await adsFetchJson<AdProjectRecord>(PROJECTS, adsJsonBody('POST', body))
  void refreshAdProjects()
  return project
}

export async function deleteAdProject(id: number) {
  await adsFetchJson(`${PROJECTS}/${id}`, adsJsonBody('DELETE'))
  await refreshAdProjects()
}

export const useAdCandidates = (search: string) =>
  useRead<{ items: AdCandidateRecord[] }>(`/api/ads/products?q=${encodeURIComponent(search)}`)

export const useLandingTemplates = () =>
  useRead<{ items: LandingTemplate[]; schema?: LandingTemplateSchema }>('/api/ads/templates', {
    revalidateOnFocus: false,
  })

export const useAdSettings = () => useRead<AdSettingsRecord>(SETTINGS, { revalidateOnFocus: false })

/** The answer goes into the cache: the hub's tab and the editor's edit the same record. */
export async function saveAdSettings(settings: AdSettingsRecord) {
  const saved = await adsFetchJson<AdSettingsRecord>(SETTINGS, adsJsonBody('PUT', settings))
  await setRead(SETTINGS, saved)
  return saved
}
