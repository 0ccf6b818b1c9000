/*
 * Pins down the small rules of chats and calls as tables of input and expected result: which files
 * a channel takes, how long a reply is allowed, what stays of a draft, how templates, searches,
 * names and phone numbers are read. Almost all of it calls plain functions directly; only the last
 * table goes as far as `fetch`, which is stubbed to fail. The expected texts are the ones shown to
 * the user, so a change of wording has to be made here too.
 */
import { expect, test, vi } from 'vitest'
import { errorText } from '@/core/api/failures'
import { leftAfterSending, withInserted } from '@/core/draftText'
import { CHAT_FILE_RULES, formatFileSize, kindRefusal, sizeRefusal } from './attachments'
import { canDial, dialledText, orderPrefillFromCall, remoteParty } from './call'
import { connectBinotel, connectEchatChannel, connectStreamTelecom } from './cards/connectionsData'
import { searchThreads } from './chat'
import { formatTimeLeft, replyWindow } from './instagram'
import { expandTemplateText, selectionIn, shownBuyer } from './templates'

const MB = 1_048_576

// The kind is judged first, and the size only if the kind is accepted: a 60 MB archive passes as a
// kind for Telegram and fails on its 50 MB, while a 40 MB GIF passes both.
test.each([
  ['olx', 'application/pdf', 1, 'OLX приймає лише фото JPEG або PNG'],
  ['prom', 'application/zip', 1, 'Можна надіслати лише фото JPEG/PNG або PDF'],
  ['instagram', 'image/jpeg', 9, 'Файл більше 8 МБ — Instagram такого не приймає'],
  ['telegram', 'image/gif', 40, null],
  ['telegram', 'application/zip', 60, 'Файл більше 50 МБ — Telegram такого не приймає'],
])('%s and %s of %i MB', (channel, type, mb, refusal) => {
  const [rules, file] = [CHAT_FILE_RULES[channel], { name: 'file', type, size: mb * MB }]
  expect(rules && (kindRefusal(rules, file) ?? sizeRefusal(rules, file))).toBe(refusal)
})

// A time without a zone has to be read as UTC. Kyiv is three hours ahead in July, so read as local
// time 12:00 would be 09:00 UTC, two hours before `now`, and the window would look closed.
test('the window for a reply ends at the same moment with and without a zone', () => {
  vi.stubEnv('TZ', 'Europe/Kyiv')
  const now = Date.parse('2026-07-01T11:00:00Z')
  const anHour = { open: true, leftMs: 3_600_000 }
  expect(replyWindow('2026-07-01T12:00:00', now)).toEqual(anHour)
  expect(replyWindow('2026-07-01T12:00:00+00:00', now)).toEqual(anHour)
  vi.unstubAllEnvs()
})

// Exactly 1 MB is still given in kilobytes, 300 bytes are raised to 1 KB, and an unknown size of 0
// gives no text. Times are rounded down: 119 seconds are one minute.
test('sizes and times at their bounds', () => {
  expect([MB + 1, MB, 300, 0].map(formatFileSize)).toEqual(['1.0 МБ', '1024 КБ', '1 КБ', ''])
  expect([7_200_000, 119_000, 59_000].map(formatTimeLeft)).toEqual(['2 год 0 хв', '1 хв', 'менше хвилини'])
})

// The part that was not sent comes back in front of what has been typed since: in the last row
// «два» precedes «Нове».
test.each([
  ['Так ', 'Так', '', ''],
  ['Так\nІ ще', 'Так', '', 'І ще'],
  ['Раз два', 'Раз два', 'два', 'два'],
  ['Нове', 'Раз два', 'два', 'два\nНове'],
])('of the draft %j, after %j was sent but for %j, stays %j', (draft, sent, unsent, left) =>
  expect(leftAfterSending(draft, sent, unsent)).toBe(left),
)

test.each([
  ['', 'Інша'],
  ['Своє', 'Своє\nІнша'],
])('a template or suggestion after %j replaces the one before it, never what was typed', (own, replaced) => {
  const first = withInserted(own, 'Порада')
  expect(withInserted(first, 'Інша')).toBe(replaced)
  // One added character makes the inserted text the writer's own, so the next insertion goes below
  // it instead of replacing it.
  expect(withInserted(`${first}!`, 'Інша')).toBe(`${first}!\nІнша`)
  expect(withInserted(first, '')).toBe(first)
})

// The name `$&` means "the matched text" in a replacement string of `replace`. It must come out
// literally, or the placeholder would be back in the message. Of several gaps the first is
// selected: `{ttn}`, not `{shop}`.
test.each([
  ['{CUSTOMER}: {LINK}', '$&: [URL]', '[URL]'],
  ['{name}, {review_link}', '$&, [URL]', '[URL]'],
  ['{name}, ТТН {ttn}. {shop}', '$&, ТТН {ttn}. {shop}', '{ttn}'],
  ["{ім'я}, до сплати {до_оплати} грн", '$&, до сплати {до_оплати} грн', '{до_оплати}'],
  ['Дякуємо!', 'Дякуємо!', ''],
])('of the template %j only what a chat does not know is left, selected', (template, expanded, selected) => {
  const text = expandTemplateText(template, '$&', null)
  expect(text).toBe(expanded)
  expect(text.slice(...selectionIn(text))).toBe(selected)
})

// Each typed word has to be found, in whatever order, so «Вовк 068» fails on its digits. Blank
// input filters nothing, but a lone dash is a query that finds nothing. Case, the kind of
// apostrophe and the spacing of a phone number make no difference.
test.each([
  ['+380 67 123 45 67', 1],
  ['(067) 123-45-67', 1],
  ['№ 204518', 1],
  ['067 123 45 68', 0],
  [' ВОВК ', 1],
  ['м’яч', 1],
  ['-', 0],
  ['Вовк Катерина', 1],
  ['Вовк 068', 0],
  [' ', 1],
])('%j finds %i conversations', (typed, count) =>
  expect(
    searchThreads(
      [{ customer_name: 'Катерина Вовк', customer_phone: '+380671234567', order_id: '204518', subject: "М'яч" }],
      typed,
    ),
  ).toHaveLength(count),
)

// A name of blanks counts as absent, so the second row goes on to the client's last name, which
// comes before the recipient's. Without any name the marketplace stands in, and Prom where that is
// missing too.
test.each([
  [{ first_name: 'Ірина', client_first_name: 'Олег' }, 'Ірина'],
  [{ first_name: ' ', client_last_name: 'Бондар', recipient_name: 'Петро' }, 'Бондар'],
  [{ recipient_name: 'Петро Гнатюк', client: 'Олег' }, 'Петро Гнатюк'],
  [{ client: 'Олег' }, 'Олег'],
  [{ marketplace: 'rozetka' }, 'Клієнт Розетка'],
  [{}, 'Клієнт Prom'],
])('the buyer of %j is called %s', (order, name) => expect(shownBuyer(order)).toBe(name))

// Nine digits are too few and thirteen too many. A caller's name that only repeats the number is
// dropped.
test('numbers on the dial pad and in a SIP call', () => {
  expect(dialledText('+380 (67) 123-45-67')).toBe('+380671234567')
  expect(['067123456', '0671234567', '+380671234567', '3806712345678'].map(canDial)).toEqual([false, true, true, false])
  expect(remoteParty('380671234567', '380671234567')).toEqual({ phone: '+380671234567', name: '' })
})

// The order keeps the number of the call itself. Another one named in the talk goes into the note,
// and the same one, written 067…, is recognised and not repeated.
test.each([
  ['0671234567', 'Плед × 2'],
  ['0501112233', 'Плед × 2 · тел. з розмови: +380501112233'],
])('an order from a call in which %s was named', (phone, note) => {
  const order = { customer_name: 'Ольга', phone, city: 'Львів', np_branch: '7', items: [{ name: 'Плед', qty: 2 }] }
  const ai = { intent: '', summary: '', order, next_action: null, transcript: [] }
  const prefill = orderPrefillFromCall({ phone: '', phone_normalized: '380671234567', customer: null, ai })
  expect(prefill).toMatchObject({ name: 'Ольга', phone: '+380671234567', address: 'Львів, відділення №7', note })
})

const GATEWAY_IS_GONE = 'Немає звʼязку з сервером — спробуйте ще раз'
test.each([
  ['WhatsApp', GATEWAY_IS_GONE, () => connectEchatChannel('whatsapp-number', 1, {})],
  ['Stream Telecom', GATEWAY_IS_GONE, () => connectStreamTelecom(1, 'key', null)],
  ['Binotel', 'Сервер не відповідає. Перевірте інтернет і спробуйте ще раз.', () => connectBinotel(1, 'key', 'secret')],
])('%s calls a lost connection "%s"', async (_card, text, connect) => {
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('down')))
  // A rejection is turned into its text, and a success into a string that cannot match, so a
  // connection that wrongly succeeds fails the test.
  expect(await connect().then(String, errorText)).toBe(text)
  vi.unstubAllGlobals()
})
