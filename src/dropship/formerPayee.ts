import { readOnce } from '@/core/api/requests'
import { showToast } from '@/core/events'
import { plainIban } from '@/core/taxCodes'
import './dropshipContract'

/** The hosted server keeps a copy of the account in each link: droppers would go on paying to the former one. */
export async function tellOfFormerAccount(iban: string) {
  // Who may not see the links can't change them either.
  const known = await readOnce('/api/dropper-links').catch(() => null)
  const misled = known?.links.filter(({ pay_iban }) => plainIban(pay_iban ?? '') === iban) ?? []
  if (misled.length === 0) return
  const names = misled.map(({ name }) => name).join(', ')
  const text = `${names}. Змініть його в їхніх посиланнях: «Замовлення» → «Дропшипінг».`
  showToast({ ok: false, title: 'Дропери досі бачать попередній IBAN', text, ms: 20_000 })
}
