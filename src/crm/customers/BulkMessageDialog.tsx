import { Check, Copy, Download, Send } from 'lucide-react'
import { useState } from 'react'
import { refuseGap, withBuyerName } from '@/conversations/templates'
import { errorText, isUnanswered, isUnclear } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { copyText } from '@/core/clipboard'
import { saveBlob } from '@/core/files'
import { dotted } from '@/core/format'
import { startingShop, useShops } from '@/core/shop'
import { localToday } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { Dialog, DialogFooter, LeaveButton } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextAreaField } from '@/ui_kit/Field'
import { Note } from '@/ui_kit/Note'
import { SegField } from '@/ui_kit/SegField'
import { ShopCardLink } from '@/ui_kit/ShopCardLink'
import { ShopField } from '@/ui_kit/ShopField'
import { alerting } from '../alerting'
import type { BulkChannel } from '../crmContract'
import type { CustomerRecord } from '../customer'
import { readCustomers, sendBulkMessages } from '../customerData'
import { useTeamMentions } from '../taskData'
import {
  clipboardText,
  csvText,
  firstTemplate,
  lastOfToday,
  lengthLine,
  mailingTo,
  noteServed,
  type Recipient,
  shownPhone,
} from './bulkMessages'

const CHANNELS = [
  ['sms', 'SMS'],
  ['viber_sms', 'Viber + SMS'],
] as const

const MAY_HAVE_GONE =
  'відповідь не дійшла, але повідомлення могли надіслатися. Перевірте кабінет SMS-сервісу, перш ніж надсилати ще раз.'

/** Every message is paid for: only a counted one is a success, and a lost answer is not called a refusal. */
async function sendCounted(channel: BulkChannel, recipients: readonly Recipient[], shopId: number | undefined) {
  const messages = recipients.map(({ phone, text }) => ({ phone, text }))
  const answer = await sendBulkMessages(channel, messages, shopId).catch((problem) => {
    if (isUnanswered(problem) || isUnclear(problem)) return null
    throw new Error(`Помилка: ${errorText(problem)}`)
  })
  if (typeof answer?.sent !== 'number') throw new Error(`Помилка: ${MAY_HAVE_GONE}`)
  const { sent, failed = 0 } = answer
  const line = dotted(`Надіслано ${sent}`, failed > 0 && `не доставлено ${failed}`)
  if (sent === 0) throw new Error(line)
  return { line, failed }
}

interface Props {
  customers: CustomerRecord[]
  onClose: () => void
}
export default function BulkMessageDialog({ customers, onClose }: Props) {
  const [buyers, setBuyers] = useState(customers)
  const [earlier] = useState(lastOfToday)
  /** What was sent, copied or saved last. */
  const [last, setLast] = useState(earlier)
  const [typed, setTyped] = useState(last?.template)
  const [channel, setChannel] = useState(last?.channel ?? 'sms')
  const [outcome, setOutcome] = useState<{ line: string; sentToAll?: string }>()
  const [wasSent, setSent] = useState(false)
  const { write, isBusy, failure, setError } = useWrite()
  const { shops = [] } = useShops()
  const senders = shops.filter((shop) => shop.has_sms)
  const [chosenSender, setChosenSender] = useState(last?.shopId)
  const shopId = (senders.find(({ id }) => id === chosenSender) ?? startingShop(senders))?.id
  const hasProvider = senders.length > 0
  const template = typed ?? firstTemplate((shops.find(({ id }) => id === shopId) ?? startingShop(shops))?.name)
  const shown = mailingTo(buyers, template, earlier)
  const { recipients, missing, blocked, served } = shown
  const count = recipients.length
  const isViber = channel === 'viber_sms'
  const noteHandedOver = (to = recipients) =>
    setLast(noteServed({ template, channel, shopId, served: to.map(({ id }) => id) }))
  /** Whether the server tells who was written to today. */
  const isTold = customers.some(({ texted_today }) => texted_today)
  const hasColleagues = useTeamMentions().length > 1

  /** As the buyers are now: a colleague may have written to some a moment ago. */
  async function addressees() {
    const now = isTold ? await readCustomers(customers) : customers
    setBuyers(now)
    return mailingTo(now, template, earlier)
  }

  function send() {
    try {
      refuseGap(withBuyerName(template, ''))
    } catch (problem) {
      setOutcome(undefined)
      return setError(errorText(problem))
    }
    void write(async () => {
      // Whoever presses once more means all of them, unless the money has ended before the last ones.
      const isRepeated = outcome?.sentToAll === template
      const now = isRepeated ? shown : await addressees()
      const { length } = now.recipients
      const question = [
        `Надіслати ${length} повідомлень через ${isViber ? 'Viber (з SMS-фолбеком)' : 'SMS'}?`,
        'Кожне тарифікується. Перевір текст і список.',
        now.served > 0 && `Вже отримали цей текст: ${now.served}. Їм він не піде.`,
        now.texted > 0 && `Сьогодні вже отримали іншу розсилку: ${now.texted}. Їм піде й ця.`,
        (isRepeated || (wasSent && !isTold)) && 'Хто вже отримав попереднє, отримає ще одне.',
        hasColleagues && !isTold && 'Тут не видно, кому сьогодні писали колеги: звірте з ними список.',
      ]
      if (length === 0) throw new Error('Усі обрані вже отримали цей текст: нікому не надіслано.')
      if (!confirm(question.filter(Boolean).join('\n\n'))) return
      setOutcome(undefined)
      setSent(true)
      const { line, failed } = await sendCounted(channel, now.recipients, shopId)
      setOutcome({ line, sentToAll: failed > 0 ? undefined : template })
      // Where the server tells who has got it, those whom it didn't reach get it next time.
      noteHandedOver(isTold ? [] : now.recipients)
    })
  }
  function saveCsv() {
    saveBlob(new Blob([csvText(recipients)], { type: 'text/csv;charset=utf-8' }), `bulk_sms_${localToday()}.csv`)
    // Who can send from here keeps the file beside it: nobody has got anything yet.
    noteHandedOver(hasProvider ? [] : recipients)
  }

  return (
    <Dialog
      icon={Send}
      title="Bulk-розсилка"
      subtitle={
        <>
          {customers.length} обраних · {count + served} з телефоном
          {missing > 0 && <span className="bulk-missing"> · {missing} без</span>}
          {blocked > 0 && <span className="bulk-missing"> · {blocked} у чорному списку</span>}
          {served > 0 && <span className="bulk-missing"> · {served} вже отримали цей текст</span>}
        </>
      }
      maxWidth={600}
      zIndex={1400}
      isBusy={isBusy}
      onClose={onClose}
    >
      {(close) => (
        <>
          <div className="lg-body crm-body">
            <TextAreaField
              label={
                <span>
                  Шаблон повідомлення (підстановка <code>{'{name}'}</code>)
                </span>
              }
              rows={4}
              hint={lengthLine(template)}
              data-kept={last?.template === typed || undefined}
              value={template}
              onChange={setTyped}
            />
            {hasProvider && <ShopField shops={senders} value={shopId} onChange={setChosenSender} />}
            {hasProvider && (
              <SegField label="Канал" options={CHANNELS} value={channel} onChange={setChannel}>
                {isViber && (
                  <span className="kx-hint">
                    Спершу Viber (дешевше, з лого), якщо не доставлено — SMS. Потрібен зареєстрований Viber-відправник у
                    вашому SMS-сервісі.
                  </span>
                )}
              </SegField>
            )}
            {count > 0 && <Preview recipients={recipients} />}
            {outcome && (
              <Note ref={bringIntoView} tone="positive">
                {outcome.line}
              </Note>
            )}
            <ErrorNote>{failure?.message}</ErrorNote>
            <ProviderNote hasProvider={hasProvider} />
          </div>
          <DialogFooter>
            <LeaveButton disabled={isBusy} onLeave={close}>
              Закрити
            </LeaveButton>
            <Button icon={Download} size="lg" disabled={count === 0} onClick={saveCsv}>
              CSV
            </Button>
            {hasProvider ? (
              <Button
                size="lg"
                kind="primary"
                isBusy={isBusy}
                busyLabel="Надсилаю…"
                disabled={count === 0 || !template.trim()}
                onClick={send}
              >
                {`Надіслати ${isViber ? 'Viber' : 'SMS'} (${count})`}
              </Button>
            ) : (
              <CopyAllButton recipients={recipients} onCopied={() => noteHandedOver()} />
            )}
          </DialogFooter>
        </>
      )}
    </Dialog>
  )
}

const Preview = ({ recipients }: { recipients: readonly Recipient[] }) => (
  <section className="kx-stack">
    <h3 className="crm-caption">Превʼю (перші 3)</h3>
    {recipients.slice(0, 3).map(({ id, phone, text }) => (
      <p key={id} className="crm-text bulk-preview">
        <span className="kx-mono">{shownPhone(phone)}</span>
        {text}
      </p>
    ))}
  </section>
)

const ProviderNote = ({ hasProvider }: { hasProvider: boolean }) => (
  <Note>
    {hasProvider ? (
      'Кнопка «Надіслати SMS» шле напряму через ваш SMS-сервіс (TurboSMS або SMS-fly). Кожна SMS тарифікується.'
    ) : (
      <>
        SMS-провайдер не підключений. Підключи TurboSMS або SMS-fly у{' '}
        <ShopCardLink focus="sms">Налаштуваннях ФОПа</ShopCardLink> — і зʼявиться кнопка прямої відправки.
      </>
    )}
    <br />
    {hasProvider ? 'Або буфер / CSV — для іншого сервісу.' : 'Поки: буфер або CSV-експорт.'}
  </Note>
)

function CopyAllButton({ recipients, onCopied }: { recipients: readonly Recipient[]; onCopied: () => void }) {
  const { write, done } = useWrite({ doneMs: 2_000 })
  async function copy() {
    if (!(await copyText(clipboardText(recipients)))) throw new Error('The clipboard is closed')
    onCopied()
  }
  const Icon = done ? Check : Copy
  return (
    <Button
      size="lg"
      kind="primary"
      disabled={recipients.length === 0}
      onClick={() =>
        write(() => alerting('Не вдалось скопіювати — браузер не дав доступ. Спробуй CSV-експорт.', copy()))
      }
    >
      <Icon size={13} aria-hidden="true" />
      {done ? 'Скопійовано' : 'У буфер'}
    </Button>
  )
}
