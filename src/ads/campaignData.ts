/*
 * Reads and writes the campaigns of the ad hub. Writes that change stored campaigns or ad sets
 * pass through thenRefresh, so the hub's cached data is renewed before the caller goes on.
 * Calculating a budget and writing or checking texts skip that step.
 */
import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { haveSameTexts } from './adsFormat'
import { adsDownloadFile, adsFetchJson, adsJsonBody } from './adsRequests'
import type { AdCampaignRecord, AdSetChange, AdTexts, CalcInput, CampaignBody, CampaignStatus } from './campaign'
import { invalidateAdsHubData } from './hubData'

const CAMPAIGNS = '/api/adshub/campaigns'

export const useCampaigns = () => useRead(CAMPAIGNS, { refreshInterval: 60_000 })

/**
 * The order matters: a refused write rejects at the first await, so nothing is refreshed and the
 * caller gets the failure. After a success the answer is held back until the refresh is done.
 */
async function thenRefresh<T>(asked: Promise<T>) {
  const answer = await asked
  await invalidateAdsHubData()
  return answer
}

/**
 * Looks the campaign up in a freshly fetched list and gives undefined when the id is not in it.
 */
export const readCampaign = async (id: number) =>
  (await adsFetchJson(CAMPAIGNS)).items.find((campaign) => campaign.id === id)
/** The one that a first save has made, although its answer got lost. */
export const findDraft = async ({ project_id, creative_ids, texts }: CampaignBody) =>
  (await adsFetchJson(CAMPAIGNS)).items.find(
    ({ status, project, items, ...made }) =>
      status === 'draft' &&
      project?.id === project_id &&
      items.map(({ creative }) => creative?.id).join() === creative_ids.join() &&
      haveSameTexts(made.texts, texts),
  )
/**
 * A null id creates a campaign with POST; a known one is replaced with PUT.
 */
export const saveCampaign = (id: number | null, body: CampaignBody) =>
  thenRefresh(
    id
      ? adsFetchJson(at('/api/adshub/campaigns/:id', { id }), adsJsonBody('PUT', body))
      : adsFetchJson(CAMPAIGNS, adsJsonBody('POST', body)),
  )
export const setCampaignStatus = (id: number, status: CampaignStatus) =>
  thenRefresh(adsFetchJson(at('/api/adshub/campaigns/:id', { id }), adsJsonBody('PATCH', { status })))
export const deleteDraft = (id: number) =>
  thenRefresh(adsFetchJson(at('/api/adshub/campaigns/:id', { id }), adsJsonBody('DELETE')))

/**
 * The id here, as in saveSpend, is that of the ad set, not of its campaign.
 */
export const changeAdSet = (id: number, body: AdSetChange) =>
  thenRefresh(adsFetchJson(at('/api/adshub/campaigns/items/:id', { id }), adsJsonBody('PATCH', body)))
export const saveSpend = (id: number, amount: number) =>
  thenRefresh(adsFetchJson(at('/api/adshub/campaigns/items/:id/spend', { id }), adsJsonBody('POST', { amount })))

export const downloadPackage = ({ id, slug }: AdCampaignRecord) =>
  adsDownloadFile(`${CAMPAIGNS}/${id}/export.zip`, `${slug}-campaign.zip`)

/**
 * Stays outside thenRefresh: the result goes back to the caller and the hub's lists are left as
 * they are.
 */
export const calculateBudget = (body: CalcInput & { project_id: number; creatives: number }) =>
  adsFetchJson('/api/adshub/calc', adsJsonBody('POST', body))
export const generateAdTexts = (project_id: number) =>
  adsFetchJson('/api/adshub/campaigns/texts', adsJsonBody('POST', { project_id }))
export const checkAdTexts = (project_id: number, texts: AdTexts) =>
  adsFetchJson('/api/adshub/campaigns/texts/check', adsJsonBody('POST', { project_id, texts }))
