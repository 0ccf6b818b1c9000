/*
 * Lists the Viber numbers of shops and lets an operator record what they have done by hand in the
 * E-chat cabinet. The buttons change nothing in E-chat: each sends a step, activate or off,
 * through recordViberStep. The header counts the numbers that still wait for such a step.
 */
import { byStatus, errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { entryOf } from '@/core/collections'
import { Pill } from '@/ui_kit/Pill'
import { Button, UnreadBlock } from '../consoleParts'
import { VIBER_NUMBER_STATUS } from '../labels'
import type { ViberNumberRecord } from '../panelRecords'
import { recordViberStep, useViberNumbers } from './panelData'

/**
 * One row with its own useWrite, so a step in progress blocks the buttons of this number alone.
 */
function ViberNumber({ id, number, email, shop_id, shop_name, status, needs_off }: ViberNumberRecord) {
  const { write, isBusy } = useWrite()
  // A status without an entry in the table is shown as its raw text and without a tone.
  const known = entryOf(VIBER_NUMBER_STATUS, status)
  // Both outcomes end in an alert when there is something to tell: a warning in the answer, or the
  // error text. The second handler also turns a failure into a resolved promise, so write does not
  // see it as an error.
  const record = (step: 'activate' | 'off') =>
    write(() =>
      recordViberStep(id, step).then(
        (answer) => answer.warning && alert(answer.warning),
        (problem) => alert(errorText(problem, byStatus)),
      ),
    )
  // Status and needs_off pick the buttons. A pending_activation number gets both, an active one
  // only the off button, and a disconnected one none unless needs_off is set, which brings the off
  // button back in any status.
  return (
    <li className="adm-row adm-wrap">
      <div className="adm-stack adm-grow">
        <b className="adm-mono">+{number}</b>
        <span className="adm-dim">
          {email || '—'} · {shop_name || `ФОП #${shop_id}`}
        </span>
      </div>
      <Pill tone={known?.tone}>{known?.label ?? status}</Pill>
      {status !== 'active' && status !== 'disconnected' && (
        <Button disabled={isBusy} onClick={() => record('activate')}>
          Активовано в E-chat
        </Button>
      )}
      {(status === 'active' || status === 'pending_activation' || needs_off) && (
        <Button
          disabled={isBusy}
          data-ink={needs_off && 'negative'}
          onClick={() => confirm(`Номер +${number} вимкнено в кабінеті E-chat?`) && record('off')}
        >
          {needs_off ? 'Треба вимкнути · Вимкнено в E-chat' : 'Вимкнено в E-chat'}
        </Button>
      )}
    </li>
  )
}

/**
 * Shows nothing at all when there are no numbers, even if the master key is not set.
 */
export function ViberNumbersPanel() {
  const read = useViberNumbers()
  if (!read.data) return <UnreadBlock read={read} what="Viber-номери" />
  const { numbers, master_ready } = read.data
  if (!numbers?.length) return null
  // A number that is pending and also needs switching off counts once, so this is the count of
  // numbers and not of steps.
  const waiting = numbers.filter(({ status, needs_off }) => status === 'pending_activation' || needs_off).length
  return (
    <section className="kx-card adm-card" aria-label="Viber-номери">
      <header className="adm-row adm-wrap">
        <h2 className="adm-title">Viber-номери</h2>
        <span className="adm-dim">
          {numbers.length} · {waiting ? `${waiting} чекають дії в E-chat` : 'усе зроблено'}
        </span>
        {!master_ready && <span data-ink="warning">майстер-ключ E-chat не задано</span>}
      </header>
      <ul className="adm-list">
        {numbers.map((number) => (
          <ViberNumber key={number.id} {...number} />
        ))}
      </ul>
    </section>
  )
}
