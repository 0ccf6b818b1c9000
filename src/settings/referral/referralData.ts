import { rereadKeys } from '@/core/api/freshReads'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { readBefore } from '@/core/seen'
import '../settingsContract'

const OWN = '/api/referral/me'

async function thenRefresh(write: Promise<unknown>) {
  await write
  await refreshKeys(OWN)
}

export const useReferral = () => useRead(OWN)
export const rereadReferral = () => rereadKeys(OWN)
/** Before money goes to the card that is shown: fails when another one has been saved meanwhile, and shows that. */
export async function checkCard(shown: string) {
  const now = await readBefore(readOnce(OWN))
  if ((now.payout_card ?? '') === shown) return
  await setRead(OWN, now)
  throw new Error('Картку для виплат тим часом змінили. Перевірте її й замовте виплату ще раз.')
}
export const saveCode = (code: string) => thenRefresh(sendJson('POST', '/api/referral/code', { code }))
export const saveCard = (card: string) => thenRefresh(sendJson('POST', '/api/referral/card', { card }))
export const requestPayout = (amount: number | null, card: string) =>
  thenRefresh(sendJson('POST', '/api/referral/payout', { amount, method: 'cash', card }))
