/*
 * Lets the holder of an API key add, list, test and delete the webhooks of an account. An address
 * has to pass isPublicAddress before it is stored, and the signing secret is kept only in sealed
 * form. Answers about a stored webhook go through webhookView, which leaves out the secret and the
 * key it was added with. The test route sends through the same post function as real deliveries,
 * so it leaves its mark on the same success and failure fields.
 */
import { z } from 'zod'
import { logAction } from '../core/actionLog'
import { field } from '../core/fields'
import { playsIn } from '../core/played'
import { randomCode, seal } from '../core/secrets'
import { fail, type KeyCall, keyRoute } from './keyRoute'
import { shownTime, shownTimeOrNull } from './pages'
import { dataRecord } from './records'
import { isPublicAddress, post, WEBHOOK_EVENTS, type WebhookFacts } from './webhookFacts'

const MOST = 5

const time = z.string().meta({ format: 'date-time' })
const WEBHOOK = z.object({
  id: z.int(),
  url: z.string(),
  events: z.array(z.enum(WEBHOOK_EVENTS)),
  created_at: time,
  last_success_at: time.nullable(),
  failed_attempts: z.int(),
  last_error: z.string().nullable(),
})

/**
 * Takes the secret and the key id out by destructuring, so whatever field is added to WebhookFacts
 * later will show up in the answers unless it is taken out here too.
 */
const webhookView = ({ secret: _secret, key: _key, ...webhook }: WebhookFacts) => ({
  ...webhook,
  events: [...webhook.events],
  created_at: shownTime(webhook.created_at),
  last_success_at: shownTimeOrNull(webhook.last_success_at),
})

const askedWebhook = ({ store, params }: Pick<KeyCall, 'store' | 'params'>): WebhookFacts =>
  store.webhook.get(Number(params.id)) ?? fail(404, 'webhook_not_found', 'Вебхук не знайдено')

export default [
  keyRoute(
    'POST /api/v1/webhooks',
    {
      summary: 'Додати вебхук: секрет для підпису показується один раз',
      body: {
        url: field.filled(2_000, 'Вкажіть адресу'),
        events: field.list(field.oneOf(WEBHOOK_EVENTS), 20).default([]),
      },
      answers: dataRecord(WEBHOOK.extend({ secret: z.string() })),
    },
    ({ store, key, body: { url, events }, at }) => {
      // Both checks come before anything is written, so a refused request leaves no webhook and no
      // log entry.
      if (!isPublicAddress(url)) fail(422, 'validation_error', 'Потрібна адреса https:// на публічному хості')
      // With 4 stored webhooks a fifth is accepted; with 5 the request is refused until one is
      // deleted.
      if (store.webhook.all().length >= MOST)
        fail(422, 'validation_error', `В акаунті може бути до ${MOST} вебхуків: видаліть зайвий`)
      const secret = `whsec_${randomCode(24)}`
      // The Set collapses repeated event names. An empty list is stored as it is and means every
      // event, because tell filters by name only when the list has entries.
      const webhook = store.webhook.put({
        id: store.webhook.nextId(),
        key: key.id,
        url,
        events: [...new Set(events)],
        secret: seal(secret),
        created_at: at,
        last_success_at: null,
        failed_attempts: 0,
        last_error: null,
      })
      // The rest of an address may hold a key of the receiver's.
      logAction(store, 'access', `Додано вебхук на ${new URL(url).host}`, at)
      // The plain text comes from the local variable, since the stored record holds only the
      // sealed form. No other route here returns it.
      return { data: { ...webhookView(webhook), secret } }
    },
  ),

  keyRoute(
    'GET /api/v1/webhooks',
    { summary: 'Вебхуки акаунта', answers: dataRecord(WEBHOOK.array()) },
    ({ store }) => ({
      data: store.webhook
        .all()
        .toSorted((one, other) => one.id - other.id)
        .map(webhookView),
    }),
  ),

  keyRoute(
    'POST /api/v1/webhooks/:id/test',
    {
      summary: 'Одразу надіслати тестову подію ping',
      answers: dataRecord(
        z.object({ id: z.int(), event: z.literal('ping'), delivered: z.boolean(), error: z.string().nullable() }),
      ),
      steeredBy: (call) => (playsIn('slow', askedWebhook(call).url) ? ['slow'] : []),
    },
    (call) => {
      const { store, at } = call
      // The ping takes a number from the delivery sequence but is never put in the store, so
      // sendWebhooks does not retry it when it fails.
      const id = store.webhookDelivery.nextId()
      const event = 'ping' as const
      const body = JSON.stringify({ id, event, created_at: shownTime(at), data: null })
      // This also updates the webhook: a failed ping adds one to failed_attempts, a delivered one
      // sets it to 0 and moves last_success_at. A null result means delivered.
      const error = post(store, askedWebhook(call), { id, event, body }, at)
      return { data: { id, event, delivered: error === null, error } }
    },
  ),

  keyRoute(
    'DELETE /api/v1/webhooks/:id',
    { summary: 'Видалити вебхук', answers: z.object({ ok: z.literal(true) }) },
    (call) => {
      // The address is read before the removal because the log entry needs it. Deliveries still
      // waiting are not touched here; deliver discards each one when it finds no webhook for it.
      const { id, url } = askedWebhook(call)
      call.store.webhook.remove(id)
      logAction(call.store, 'access', `Видалено вебхук на ${new URL(url).host}`, call.at)
      return { ok: true as const }
    },
  ),
]
