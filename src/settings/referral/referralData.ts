import { rereadKeys, thenRefreshed } from '@/core/api/freshReads'
import { setRead, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { readBefore } from '@/core/seen'
import '../settingsContract'

const OWN = '/api/referral/me'

export const useReferral = () => useRead(OWN)
export const rereadReferral = () => rereadKeys(OWN)
/** Before money goes to the card that is shown: fails when another one has been saved meanwhile, and shows that. */
export async function checkCard(shown: string) {
  const now = await readBefore(readOnce(OWN))
  if ((now.payout_card ?? '') === shown) return
  await setRead(OWN, now)
  throw new Error('Картку для виплат тим часом змінили. Перевірте її й замовте виплату ще раз.')
}
export const saveCode = (code: string) => thenRefreshed(sendJson('POST', '/api/referral/code', { code }), OWN)
export const saveCard = (card: string) => thenRefreshed(sendJson('POST', '/api/referral/card', { card }), OWN)
export const requestPayout = (amount: number | null, card: string) =>
  thenRefreshed(sendJson('POST', '/api/referral/payout', { amount, method: 'cash', card }), OWN)
