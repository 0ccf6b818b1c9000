/*
 * Gathers the reads and writes for ad projects, product candidates, landing templates and ad
 * settings. Components read through the hooks, and the writes refresh by the same addresses, so a
 * created or deleted project reaches the lists already on screen.
 */
import { at, searchedAt } from '@/core/api/contract'
import { refreshKeys, useRead } from '@/core/api/reads'
import { recordAt } from '@/core/api/sharedRecord'
import { useReadAnew } from '@/core/api/useReadAnew'
import { useRecordForm } from '@/ui_kit/useRecordForm'
import type { AdSettingsRecord } from './adProject'
import { adsFetchJson, adsJsonBody } from './adsRequests'

const PROJECTS = '/api/ads/projects'
const SETTINGS = '/api/ads/settings'

/**
 * Polled, the list is read again every 60 seconds; otherwise it is not re-read when the window
 * regains focus.
 */
export const useAdProjects = (isPolled = false) =>
  useRead(PROJECTS, isPolled ? { refreshInterval: 60_000 } : { revalidateOnFocus: false })

/** For a choice that follows from how many there are: one may be newer than the list that was last shown. */
export const useAdProjectsAnew = () => useReadAnew(PROJECTS, { revalidateOnFocus: false })

/**
 * Covers the hub overview too, so both are read again after a project is created or deleted.
 */
export const refreshAdProjects = () => refreshKeys(PROJECTS, '/api/adshub/overview')
export const readAdProject = (id: number) => adsFetchJson(at('/api/ads/projects/:id', { id }))

/**
 * The refresh is deliberately not awaited: the caller gets the new project as soon as the server
 * returns it. The id here is the product's, not a project's.
 */
export async function createAdProject({ marketplace, id }: { marketplace: string; id: number }) {
  const body = { product_marketplace: marketplace, product_id: id }
  const project = await adsFetchJson(PROJECTS, adsJsonBody('POST', body))
  void refreshAdProjects()
  return project
}

/**
 * Waits for the refresh, so a caller's busy state lasts until the lists have been read again.
 */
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

const AD_SETTINGS = recordAt(SETTINGS, (settings): AdSettingsRecord => settings)
const SETTING_NAMES = {
  landing_phone: 'Телефон на лендингу',
  warranty_text: 'Гарантія',
  ship_cutoff: 'Відправка до',
  meta_pixel_id: 'ID пікселя Meta',
}
/**
 * Sends the whole settings record, not just the changed fields.
 */
export const saveAdSettings = (settings: AdSettingsRecord) => adsFetchJson(SETTINGS, adsJsonBody('PUT', settings))
/** The hub's tab and the landing editor's are one form. */
export const useAdSettingsForm = (stored: AdSettingsRecord) =>
  useRecordForm(AD_SETTINGS, stored, { names: SETTING_NAMES, send: saveAdSettings })
