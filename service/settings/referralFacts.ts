import { DAY } from '../core/days'
import { type Common, commonBeside, type Store } from '../core/facts'
import { rounded, sumOf } from '../core/money'
import { randomDigits, type Sealed } from '../core/secrets'

/** A person's own part in the programme, by their id: a member's is not the owner's. */
interface ReferrerFacts {
  id: number
  code: string
  card: Sealed | null
}

/** A request for money. It is taken off the balance until the operator rejects it. */
interface ReferralPayoutFacts {
  id: number
  user: number
  email: string
  amount_uah: number
  method: string
  card: Sealed
  status: 'pending' | 'paid' | 'rejected'
  created_at: string
}

/** A seller whom `user` has brought, with what they have paid to the service. */
interface ReferredSellerFacts {
  id: number
  user: number
  signed_up_at: string
  payments: { amount: number; at: string }[]
}

declare module '../core/facts' {
  interface CommonFacts {
    referrer: ReferrerFacts
    /** A code stays its holder's after they choose another: links that are out keep working. */
    referralCode: { id: string; user: number; since: string }
    referralPayout: ReferralPayoutFacts
  }
  interface Facts {
    referredSeller: ReferredSellerFacts
  }
}

const HOLD = 7 * DAY
const FIRST_YEAR = 365 * DAY

export function takeCode(common: Common, user: number, code: string, at: string): ReferrerFacts {
  if (!common.referralCode.get(code)) common.referralCode.put({ id: code, user, since: at })
  return common.referrer.put({ card: null, ...common.referrer.get(user), id: user, code })
}

/** Everybody gets a code when they first look. */
export function referrerOf(common: Common, user: number, at: string): ReferrerFacts {
  const known = common.referrer.get(user)
  if (known) return known
  const code = `KX${randomDigits(6)}`
  return common.referralCode.get(code) ? referrerOf(common, user, at) : takeCode(common, user, code, at)
}

function signUpsOf(common: Common, user: number): number {
  const isBrought = (typed: string, signedUpAt: string) => {
    const code = common.referralCode.get(typed.toUpperCase())
    return code?.user === user && code.since <= signedUpAt
  }
  return common.account.all().filter(({ ref_code, created_at }) => ref_code && isBrought(ref_code, created_at)).length
}

export function referralFigures(store: Store, user: number, now: Date) {
  const common = commonBeside(store)
  const sellers = store.referredSeller.where('user', user)
  const shares = sellers.flatMap(({ signed_up_at, payments }) =>
    payments.map(({ amount, at }) => ({
      sum: amount * (Date.parse(at) - Date.parse(signed_up_at) < FIRST_YEAR ? 0.2 : 0.1),
      isHeld: now.getTime() - Date.parse(at) < HOLD,
    })),
  )
  const earned = sumOf(shares, ({ sum }) => sum)
  const pending = sumOf(shares, ({ sum, isHeld }) => (isHeld ? sum : 0))
  const payouts = common.referralPayout.where('user', user).filter(({ status }) => status !== 'rejected')
  const paidOut = sumOf(payouts, ({ amount_uah }) => amount_uah)
  const available = Math.max(0, rounded(earned - pending - paidOut))
  return {
    stats: {
      referred: sellers.length + signUpsOf(common, user),
      paying: sellers.filter(({ payments }) => payments.length > 0).length,
      earned,
    },
    balance: { available, pending, withdrawable: available },
  }
}
