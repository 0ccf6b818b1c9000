/*
 * Compares a shop before and after a change and logs what affects where its money goes. An IBAN
 * shows only its last six characters, "…566001" for instance; the recipient and card keys are
 * merely said to have changed.
 */
import { logAction } from '../core/actionLog'
import type { Store } from '../core/facts'
import type { ShopFacts } from './shopFacts'

const tailOf = (iban: string | null) => (iban ? `…${iban.slice(-6)}` : 'немає')
const payeeOf = ({ legal_name, edrpou }: ShopFacts) => JSON.stringify([legal_name, edrpou])
/**
 * Compared as JSON, by content and not by object; a missing field and a null one come out equal.
 */
const acquiringOf = ({ acquire_provider, liqpay_public, details, secrets }: ShopFacts) =>
  JSON.stringify([
    acquire_provider,
    liqpay_public,
    details.wfp_account,
    secrets.mono_acquire_token,
    secrets.liqpay_private_key,
    secrets.wfp_secret,
  ])

/** Where buyers pay to: a wrong account shows only when the money stays away. */
export function logPayee(store: Store, before: ShopFacts, after: ShopFacts, at: string) {
  const changes = [
    before.iban !== after.iban && `IBAN для оплат ${tailOf(before.iban)} → ${tailOf(after.iban)}`,
    payeeOf(before) !== payeeOf(after) && 'змінено назву чи код отримувача',
    acquiringOf(before) !== acquiringOf(after) && 'змінено прийом оплат карткою',
  ].filter(Boolean)
  if (changes.length > 0) logAction(store, 'shop', `${after.name}: ${changes.join(', ')}`, at, after.id)
}
