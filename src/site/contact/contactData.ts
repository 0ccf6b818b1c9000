import { request } from '@/core/api/requests'

export interface ContactRequest {
  name: string
  email: string
  phone: string
  message: string
}

/** A name, and something to go on. */
export const isAnswerable = ({ name, email, phone, message }: ContactRequest) =>
  Boolean(name.trim() && `${email}${phone}${message}`.trim())

export async function sendContactRequest(contact: ContactRequest) {
  const headers = { 'Content-Type': 'application/json' }
  const { ok, status } = await request('/api/contact', { method: 'POST', headers, body: JSON.stringify(contact) })
  if (!ok) throw new Error(`The contact request was answered ${status}`)
}
