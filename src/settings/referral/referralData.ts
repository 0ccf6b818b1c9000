import { rereadKeys, thenRefreshed } from '@/core/api/freshReads'
import { setRead, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { recordAt } from '@/core/api/sharedRecord'
import { writeRecord } from '@/core/api/writeRecord'
import { readBefore } from '@/core/seen'
import '../settingsContract'

const OWN = '/api/referral/me'
/** However a card is written. */
const digitsOf = (card: string | null) => (card ?? '').replace(/\D/g, '')

export const useReferral = () => useRead(OWN)
export const rereadReferral = () => rereadKeys(OWN)
/** Before money goes to the card that is shown: fails when another one has been saved meanwhile, and shows that. */
export async function checkCard(shown: string) {
  const now = await readBefore(readOnce(OWN))
  if ((now.payout_card ?? '') === shown) return
  await setRead(OWN, now)
  throw new Error('Картку для виплат тим часом змінили. Перевірте її й замовте виплату ще раз.')
}

const own = recordAt(OWN, ({ code, payout_card }) => ({ code, card: digitsOf(payout_card) }))
export const saveCode = (code: string) =>
  writeRecord(own, {
    make: (now) => ({ ...now, code }),
    send: () => sendJson('POST', '/api/referral/code', { code }),
  })
export const saveCard = (card: string) =>
  writeRecord(own, {
    // What has no digits is refused by the server.
    make: (now) => ({ ...now, card: digitsOf(card) || card }),
    send: () => sendJson('POST', '/api/referral/card', { card }),
  })
export const requestPayout = (amount: number | null, card: string) =>
  thenRefreshed(sendJson('POST', '/api/referral/payout', { amount, method: 'cash', card }), OWN)
