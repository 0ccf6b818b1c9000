/*
 * Runs a person's part in the referral programme: their code and link, their payout card and their
 * requests for money. Codes, cards and payouts are kept per person in the common store, while
 * earnings are worked out from the sellers in the shop's store. Cards are stored only sealed and
 * are opened just to show them to their holder.
 */
import { REFERRAL_MIN_PAYOUT, type ReferralRecord } from '@/settings/records'
import { field } from '../core/fields'
import { refuse, route } from '../core/route'
import { seal, unseal } from '../core/secrets'
import { referralFigures, referrerOf, takeCode } from './referralFacts'

const CARD = field.text(40).default('')

function sealedCard(typed: string) {
  const digits = typed.replace(/[\s-]/g, '')
  if (!/^\d{16}$/.test(digits)) refuse(400, 'Номер картки має містити 16 цифр')
  // Groups the digits by four: `1234-5678 90123456` becomes `1234 5678 9012 3456`. The lookahead
  // keeps a space off the end.
  return seal(digits.replace(/\d{4}(?=\d)/g, '$& '))
}

export default [
  route('GET /api/referral/me', { right: 'member' }, ({ store, common, user, origin, now, at }): ReferralRecord => {
    const { code, card } = referrerOf(common, user.id, at)
    const payout_card = card ? unseal(card) : ''
    return { code, link: `${origin}/?ref=${code}`, payout_card, ...referralFigures(store, user.id, now) }
  }),
  route(
    'POST /api/referral/code',
    { right: 'member', body: { code: field.text(100) } },
    ({ common, user, body, at }) => {
      const code = body.code.toUpperCase()
      if (!/^[A-Z0-9]{4,16}$/.test(code)) refuse(400, 'Код: 4–16 символів, латиниця й цифри')
      // A free code and one the person already holds both pass, so they can go back to an earlier
      // code.
      if ((common.referralCode.get(code)?.user ?? user.id) !== user.id) refuse(409, 'Цей код уже зайнятий')
      takeCode(common, user.id, code, at)
    },
  ),
  route('POST /api/referral/card', { right: 'member', body: { card: CARD } }, ({ common, user, body, at }) => {
    // referrerOf makes the record first if there is none, so a card can be saved before the person
    // has looked at their code.
    common.referrer.put({ ...referrerOf(common, user.id, at), card: sealedCard(body.card) })
  }),
  route(
    'POST /api/referral/payout',
    {
      right: 'member',
      body: { amount: field.whole(0, 10_000_000).nullish(), method: field.oneOf(['cash']).default('cash'), card: CARD },
    },
    ({ store, common, user, now, at, body: { amount, method, card } }) => {
      if (!amount) return refuse(400, 'Вкажіть суму виплати')
      if (amount < REFERRAL_MIN_PAYOUT) refuse(400, `Мінімальна виплата — ${REFERRAL_MIN_PAYOUT} ₴`)
      // Earlier requests that were not rejected are already taken off: 1000 earned, 200 held and
      // 300 requested leave 500.
      const { withdrawable } = referralFigures(store, user.id, now).balance
      if (amount > withdrawable) refuse(400, `До виплати доступно лише ${Math.floor(withdrawable)} ₴`)
      // A card typed here serves this payout alone and does not replace the saved one. With
      // neither, the refusal below comes before anything is stored.
      const paidTo = card ? sealedCard(card) : common.referrer.get(user.id)?.card
      common.referralPayout.put({
        id: common.referralPayout.nextId(),
        user: user.id,
        email: user.email,
        amount_uah: amount,
        method,
        card: paidTo ?? refuse(400, 'Вкажіть картку для виплати'),
        status: 'pending',
        created_at: at,
      })
    },
  ),
]
