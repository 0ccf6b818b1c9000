import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { overLatest } from '@/ui_kit/ownChanges'
import { type AdCandidateRecord, type AdProjectRecord, type AdSettingsRecord, EMPTY_AD_SETTINGS } from './adProject'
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

const SETTING_NAMES = {
  landing_phone: 'Телефон на лендингу',
  warranty_text: 'Гарантія',
  ship_cutoff: 'Відправка до',
  meta_pixel_id: 'ID пікселя Meta',
}
/** The answer goes into the cache: the hub's tab and the editor's edit the same record. */
export async function saveAdSettings(opened: AdSettingsRecord, typed: AdSettingsRecord) {
  const read = async () => ({ ...EMPTY_AD_SETTINGS, ...(await adsFetchJson<AdSettingsRecord>(SETTINGS)) })
  const { whole } = await overLatest({ opened, typed, read, names: SETTING_NAMES })
  const saved = await adsFetchJson<AdSettingsRecord>(SETTINGS, adsJsonBody('PUT', whole))
  await setRead(SETTINGS, saved)
  return saved
}
