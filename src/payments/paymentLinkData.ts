import { refreshKeys, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { safeHref } from '@/core/safeLink'
import type { IbanTemplateRecord, NewPaymentLink, PaymentLinkRecord } from './paymentLink'

export const NO_LINK_TEXT = 'Не вдалося створити посилання'

/** The address of the page on which the buyer pays. */
export async function createPaymentLink(link: NewPaymentLink): Promise<string> {
  const answer = await sendJson<{ url?: string } | null>('POST', '/api/payment-links', link)
  const address = safeHref(answer?.url)
  if (!address) throw new Error(NO_LINK_TEXT)
  return address
}

/** Read once: the page must not change under a buyer who comes back from the bank's app. */
export const usePaymentLink = (code: string) =>
  useRead<PaymentLinkRecord>(`/api/payment-links/${code}`, { revalidateOnFocus: false, revalidateOnReconnect: false })

const TEMPLATES = '/api/me/iban-templates'

export const useIbanTemplates = () => useRead<{ items: IbanTemplateRecord[] }>(TEMPLATES)

export async function saveIbanTemplate(template: Omit<IbanTemplateRecord, 'id'>) {
  await sendJson('POST', TEMPLATES, template)
  await refreshKeys(TEMPLATES)
}
export async function deleteIbanTemplate(id: number) {
  await sendJson('DELETE', `${TEMPLATES}/${id}`)
  await refreshKeys(TEMPLATES)
}
