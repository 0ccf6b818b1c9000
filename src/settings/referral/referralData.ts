import { refreshKeys, rereadKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import '../settingsContract'

const OWN = '/api/referral/me'

async function thenRefresh(write: Promise<unknown>) {
  await write
  await refreshKeys(OWN)
}

export const useReferral = () => useRead(OWN)
export const rereadReferral = () => rereadKeys(OWN)
export const saveCode = (code: string) => thenRefresh(sendJson('POST', '/api/referral/code', { code }))
export const saveCard = (card: string) => thenRefresh(sendJson('POST', '/api/referral/card', { card }))
export const requestPayout = (amount: number | null, card: string) =>
  thenRefresh(sendJson('POST', '/api/referral/payout', { amount, method: 'cash', card }))
