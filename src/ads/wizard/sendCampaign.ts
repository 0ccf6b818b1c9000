import { watchSending } from '@/core/api/useWrite'
import { readBefore } from '@/core/seen'
import { overKnown } from '@/ui_kit/saveForm'
import type { CampaignBody } from '../campaign'
import { findDraft, readCampaign, saveCampaign } from '../campaignData'
import { BODY_NAMES, type CampaignWizardState, wizardStateFromCampaign } from './wizardState'

const textOf = (field: string, value: unknown) =>
  field === 'creative_ids' ? `${(value as number[]).length} обрано` : undefined

/** The campaign may have been saved by somebody else since it was opened here. */
export async function overColleagues({ campaignId, opened }: CampaignWizardState, typed: CampaignBody) {
  if (!campaignId || !opened) return typed
  const now = await readBefore(readCampaign(campaignId))
  // For one that was deleted, the save itself is refused.
  return now ? overKnown({ opened, typed, names: BODY_NAMES, textOf }, wizardStateFromCampaign(now).opened) : typed
}

/**
 * A first save whose answer was lost may have made the campaign: the next one looks for it. `noteSent` keeps what to
 * look for, also when the wizard is left.
 */
export async function sendCampaign(
  { campaignId, sent }: CampaignWizardState,
  body: CampaignBody,
  noteSent: (sent: CampaignBody | undefined) => void,
) {
  const id = campaignId ?? (sent && (await findDraft(sent))?.id) ?? null
  if (!id) noteSent(body)
  const mayHaveCounted = watchSending()
  try {
    return await saveCampaign(id, body)
  } catch (problem) {
    // Another draft with the same texts must not be taken for what was refused.
    if (!id && !mayHaveCounted(problem)) noteSent(undefined)
    throw problem
  }
}
