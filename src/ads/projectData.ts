import { at, searchedAt } from '@/core/api/contract'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { useReadAnew } from '@/core/api/useReadAnew'
import { overLatest } from '@/ui_kit/ownChanges'
import type { AdSettingsRecord } from './adProject'
import { adsFetchJson, adsJsonBody } from './adsRequests'

const PROJECTS = '/api/ads/projects'
const SETTINGS = '/api/ads/settings'

export const useAdProjects = (isPolled = false) =>
  useRead(PROJECTS, isPolled ? { refreshInterval: 60_000 } : { revalidateOnFocus: false })

/** For a choice that follows from how many there are: one may be newer than the list that was last shown. */
export const useAdProjectsAnew = () => useReadAnew(PROJECTS, { revalidateOnFocus: false })

export const refreshAdProjects = () => refreshKeys(PROJECTS, '/api/adshub/overview')
export const readAdProject = (id: number) => adsFetchJson(at('/api/ads/projects/:id', { id }))

export async function createAdProject({ marketplace, id }: { marketplace: string; id: number }) {
  const body = { product_marketplace: marketplace, product_id: id }
  const project = await adsFetchJson(PROJECTS, adsJsonBody('POST', body))
  void refreshAdProjects()
  return project
}

export async function deleteAdProject(id: number) {
  await adsFetchJson(at('/api/ads/projects/:id', { id }), adsJsonBody('DELETE'))
  await refreshAdProjects()
}

export const useAdCandidates = (search: string) => useRead(searchedAt('/api/ads/products', { q: search }))

export const useLandingTemplates = () =>
  useRead('/api/ads/templates', {
    revalidateOnFocus: false,
  })

export const useAdSettings = () => useRead(SETTINGS, { revalidateOnFocus: false })

const SETTING_NAMES = {
  landing_phone: 'Телефон на лендингу',
  warranty_text: 'Гарантія',
  ship_cutoff: 'Відправка до',
  meta_pixel_id: 'ID пікселя Meta',
}
/** The answer goes into the cache: the hub's tab and the editor's edit the same record. */
export async function saveAdSettings(opened: AdSettingsRecord, typed: Partial<AdSettingsRecord>) {
  const read = () => adsFetchJson(SETTINGS)
  const { whole } = await overLatest({ opened, typed: { ...opened, ...typed }, read, names: SETTING_NAMES })
  const answer = await adsFetchJson(SETTINGS, adsJsonBody('PUT', whole))
  const told = Object.entries(answer).filter(([, text]) => text !== null)
  const saved: AdSettingsRecord = { ...whole, ...Object.fromEntries(told) }
  await setRead(SETTINGS, saved)
  return saved
}
