/*
 * Decides whether a contact request is worth sending, and sends it. Blanks alone do not count: a
 * name with only " " as the phone is refused, while a name with just a message passes. Trimming is
 * for the check only; the values go out as typed.
 */
import { sendJson } from '@/core/api/requests'
import type { ContactRequest } from '../siteContract'

/** A name, and something to go on. */
export const isAnswerable = ({ name, email, phone, message }: ContactRequest) =>
  Boolean(name.trim() && `${email}${phone}${message}`.trim())

export const sendContactRequest = (contact: ContactRequest) => sendJson('POST', '/api/contact', contact)
