// The requests that let somebody in, for the workspace and the phone.
import type { LoginAnswer } from '../coreContract'
import { ApiError, UNCLEAR_ANSWER_TEXT } from './failures'
import { sendJson } from './requests'

const FIELD_TEXTS: Record<string, string> = {
  email: 'Перевірте email — схоже, в адресі помилка (наприклад, пропущена крапка: gmail.com)',
  password: 'Пароль має бути щонайменше 8 символів',
  phone: 'Перевірте номер телефону',
}

/** The text for a refusal's `detail`: the server's own, or one for the field that it found wrong. */
export function validationDetailText(detail: unknown): string {
  if (!detail) return ''
  if (typeof detail === 'string') return detail
  const first: unknown = Array.isArray(detail) ? detail[0] : detail
  const loc = first && typeof first === 'object' && 'loc' in first ? first.loc : null
  const field = Array.isArray(loc) ? String(loc.at(-1)) : ''
  return (Object.hasOwn(FIELD_TEXTS, field) && FIELD_TEXTS[field]) || 'Перевірте введені дані'
}

/** For what a signed-out person sends: it fails with the text to show. */
export async function inFormWords<T>(asked: Promise<T>): Promise<T> {
  try {
    return await asked
  } catch (problem) {
    if (!(problem instanceof ApiError) || !problem.body) throw problem
    const { detail } = problem.body as { detail?: unknown }
    throw new ApiError(problem.status, validationDetailText(detail) || `HTTP ${problem.status}`, problem.body)
  }
}

/** For requests that let somebody in, or ask for a code first. */
export async function signedInBy<T extends Partial<LoginAnswer>>(asked: Promise<T>) {
  const answer = await inFormWords(asked)
  if (!answer.token && !answer.need_2fa) throw new Error(UNCLEAR_ANSWER_TEXT)
  return answer as Extract<T, LoginAnswer>
}

export const logIn = (email: string, password: string) =>
  signedInBy(sendJson('POST', '/api/auth/login', { email: email.trim(), password }))
export const confirmCode = (challenge_token: string, code: string) =>
  signedInBy(sendJson('POST', '/api/auth/2fa/verify', { challenge_token, code: code.trim() }))
export const askForNewPassword = (email: string) =>
  inFormWords(sendJson('POST', '/api/auth/forgot-password', { email: email.trim() }))
