import { at } from '@/core/api/contract'
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { safeHref } from '@/core/safeLink'
import { ChangedMeanwhile, differences } from '@/core/seen'
import type { ShopRecord } from '@/core/shop'
import { type IbanTemplateRecord, type NewPaymentLink, RECEIVER_FACTS, type Receiver, receiverOf } from './paymentLink'
import './paymentsContract'

export const NO_LINK_TEXT = 'Не вдалося створити посилання'

/** The address of the page on which the buyer pays. */
export async function createPaymentLink(link: NewPaymentLink): Promise<string> {
  const answer = await sendJson('POST', '/api/payment-links', link)
  const address = safeHref(answer.url)
  if (!address) throw new Error(NO_LINK_TEXT)
  return address
}

/** Whom a shop's buyers pay. A ФОП may have a new account since the screen was read: then nobody is sent to the old one. */
export async function currentReceiver(seen: ShopRecord): Promise<Receiver> {
  const answer = await readOnce('/api/shops')
  const shop = answer.shops.find(({ id }) => id === seen.id)
  if (!shop) throw new Error('Цього ФОПа вже немає')
  const now = receiverOf(shop)
  const found = differences(RECEIVER_FACTS, receiverOf(seen), now)
  if (found.length === 0) return now
  await setRead('/api/shops', answer)
  throw new ChangedMeanwhile(found, now)
}

/** The page must not change under a buyer who comes back from the bank's app: only that he has paid is news. */
export const usePaymentLink = (code: string) =>
  useRead(at('/api/payment-links/:code', { code }), {
    revalidateOnReconnect: false,
    compare: (one, other) => one === other || (one !== undefined && one.paid === other?.paid),
  })

const TEMPLATES = '/api/me/iban-templates'

export const useIbanTemplates = () => useRead(TEMPLATES)

export async function saveIbanTemplate(template: Omit<IbanTemplateRecord, 'id'>) {
  await sendJson('POST', TEMPLATES, template)
  await refreshKeys(TEMPLATES)
}
export async function deleteIbanTemplate(id: number) {
  await sendJson('DELETE', at('/api/me/iban-templates/:id', { id }))
  await refreshKeys(TEMPLATES)
}
