import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import type { WriteMethod } from '@/core/api/requests'
import { adsDownloadFile, adsFetchJson, adsJsonBody } from './adsRequests'
import type { AdCampaignItemRecord, AdCampaignRecord, AdTexts, CampaignStatus } from './campaign'
import { invalidateAdsHubData } from './hubData'

const CAMPAIGNS = '/api/adshub/campaigns'

export const useCampaigns = () => useRead(CAMPAIGNS, { refreshInterval: 60_000 })

async function thenRefresh<T>(asked: Promise<T>) {
  const answer = await asked
  await invalidateAdsHubData()
  return answer
}
const change = (method: WriteMethod, path: string, body?: unknown) =>
  thenRefresh(adsFetchJson(`${CAMPAIGNS}${path}`, adsJsonBody(method, body)))

export const readCampaign = async (id: number) =>
  (await adsFetchJson(CAMPAIGNS)).items.find((campaign) => campaign.id === id)
export const saveCampaign = (id: number | null, body: object) =>
  thenRefresh(
    id
      ? adsFetchJson(at('/api/adshub/campaigns/:id', { id }), adsJsonBody('PUT', body))
      : adsFetchJson(CAMPAIGNS, adsJsonBody('POST', body)),
  )
export const setCampaignStatus = (id: number, status: CampaignStatus) => change('PATCH', `/${id}`, { status })
export const deleteDraft = (id: number) => change('DELETE', `/${id}`)

export type AdSetChange = Partial<Pick<AdCampaignItemRecord, 'status' | 'slot' | 'daily_budget'>>
export const changeAdSet = (id: number, body: AdSetChange) => change('PATCH', `/items/${id}`, body)
export const saveSpend = (id: number, amount: number) => change('POST', `/items/${id}/spend`, { amount })

export const downloadPackage = ({ id, slug }: AdCampaignRecord) =>
  adsDownloadFile(`${CAMPAIGNS}/${id}/export.zip`, `${slug}-campaign.zip`)

export const calculateBudget = (body: object) => adsFetchJson('/api/adshub/calc', adsJsonBody('POST', body))
export const generateAdTexts = (project_id: number) =>
  adsFetchJson('/api/adshub/campaigns/texts', adsJsonBody('POST', { project_id }))
export const checkAdTexts = (project_id: number, texts: AdTexts) =>
  adsFetchJson('/api/adshub/campaigns/texts/check', adsJsonBody('POST', { project_id, texts }))
