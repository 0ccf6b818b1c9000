import { useRead } from '@/core/api/reads'
import type { WriteMethod } from '@/core/api/requests'
import type { ModerationIssue } from './adProject'
import { adsDownloadFile, adsFetchJson, adsJsonBody } from './adsRequests'
import type {
  AdCalcResult,
  AdCampaignItemRecord,
  AdCampaignRecord,
  AdTexts,
  CampaignStatus,
  WrittenTexts,
} from './campaign'
import { invalidateAdsHubData } from './hubData'

const CAMPAIGNS = '/api/adshub/campaigns'

export const useCampaigns = () =>
  useRead<{ items: AdCampaignRecord[]; updated_at: string }>(CAMPAIGNS, { refreshInterval: 60_000 })

async function change<T>(method: WriteMethod, path: string, body?: unknown) {
  const answer = await adsFetchJson<T>(`${CAMPAIGNS}${path}`, adsJsonBody(method, body))
  await invalidateAdsHubData()
  return answer
}

export const readCampaign = async (id: number) =>
  (await adsFetchJson<{ items: AdCampaignRecord[] }>(CAMPAIGNS)).items.find((campaign) => campaign.id === id)
export const saveCampaign = (id: number | null, body: object) =>
  id ? change<AdCampaignRecord>('PUT', `/${id}`, body) : change<AdCampaignRecord>('POST', '', body)
export const setCampaignStatus = (id: number, status: CampaignStatus) => change('PATCH', `/${id}`, { status })
export const deleteDraft = (id: number) => change('DELETE', `/${id}`)

export type AdSetChange = Partial<Pick<AdCampaignItemRecord, 'status' | 'slot' | 'daily_budget'>>
export const changeAdSet = (id: number, body: AdSetChange) => change('PATCH', `/items/${id}`, body)
export const saveSpend = (id: number, amount: number) => change('POST', `/items/${id}/spend`, { amount })

export const downloadPackage = ({ id, slug }: AdCampaignRecord) =>
  adsDownloadFile(`${CAMPAIGNS}/${id}/export.zip`, `${slug}-campaign.zip`)

export const calculateBudget = (body: object) =>
  adsFetchJson<AdCalcResult>('/api/adshub/calc', adsJsonBody('POST', body))
export const generateAdTexts = (project_id: number) =>
  adsFetchJson<WrittenTexts>(`${CAMPAIGNS}/texts`, adsJsonBody('POST', { project_id }))
export const checkAdTexts = (project_id: number, texts: AdTexts) =>
  adsFetchJson<{ issues?: ModerationIssue[] }>(`${CAMPAIGNS}/texts/check`, adsJsonBody('POST', { project_id, texts }))
