import { refreshKeys, rereadKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import '../settingsContract'

const OWN = '/api/referral/me'

async function change(what: 'code' | 'card' | 'payout', body: object) {
  await sendJson('POST', `/api/referral/${what}`, body)
  await refreshKeys(OWN)
}

export const useReferral = () => useRead(OWN)
export const rereadReferral = () => rereadKeys(OWN)
export const saveCode = (code: string) => change('code', { code })
export const saveCard = (card: string) => change('card', { card })
export const requestPayout = (amount: number | null, card: string) => change('payout', { amount, method: 'cash', card })
