/*
 * Shows one deal of the board with its facts, buttons that move it to another stage, deletion, and
 * a form that replaces this view while editing. The deal is looked up by id in the stages passed
 * in, so a refreshed board also reaches the open dialog. Moves run through useChoices under the
 * key from dealStageKey, and the edit form asks chosenNow for the same key when it saves, so both
 * agree on the stage.
 */
import { useState } from 'react'
import { chosenNow, useChoices } from '@/core/api/useChoices'
import { useWrite } from '@/core/api/useWrite'
import { decimalComma, parseAmount } from '@/core/format'
import { parseServerDate } from '@/core/time'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { channelLabel } from '@/core/vocab/channels'
import { DeleteButton } from '@/ui_kit/DeleteButton'
import { Dialog } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextAreaField, TextField } from '@/ui_kit/Field'
import { InfoRow } from '@/ui_kit/InfoRow'
import { AmountField, isUnreadable } from '@/ui_kit/NumberFields'
import { saveForm } from '@/ui_kit/saveForm'
import { alerting } from '../alerting'
import { EditForm, ViewFooter } from '../EditForm'
import { dealSum, type PipelineCardRecord, type PipelineStageRecord, stageColor } from '../pipeline'
import { dealFields, dealIn, dealStageKey, deleteDeal, moveDeal, saveDeal } from '../pipelineData'
import { tint } from '../tint'

interface Props {
  pipelineId: number
  cardId: number
  /** The board's stages with their cards. */
  stages: readonly PipelineStageRecord[]
  onClose: () => void
}

export default function DealCardDialog({ pipelineId, cardId, stages, onClose }: Props) {
  const listed = stages.flatMap(({ cards }) => cards).find(({ id }) => id === cardId)
  // A deleted deal leaves the board before its dialog has left the screen.
  const [card, setCard] = useState(listed)
  // Set during render, so React renders again at once with the fresh record instead of showing the
  // old one first. The comparison ends the loop: on the next pass listed and card are the same
  // object.
  if (listed && listed !== card) setCard(listed)
  const [isEditing, setEditing] = useState(false)
  const { write, isBusy, error } = useWrite()
  const moves = useChoices()
  // Reached only if the deal was not on the board at the first render and has not come since. The
  // hooks stay above this return because React needs them to run in the same order on each render.
  if (!card) return null
  const move = dealStageKey(card.id)
  // The subtitle and the pressed button follow this id and not card.stage_id, which changes only
  // when the board has been read again.
  const stageId = moves.shown(move, card.stage_id)
  const stage = stages.find(({ id }) => id === stageId)

  // The dialog closes only if the user agreed and the write succeeded; otherwise it stays open,
  // and a failure is shown by the ErrorNote above the footer.
  const remove = async (close: () => void) => {
    if (confirm(`Видалити угоду «${card.title}»?`) && (await write(() => deleteDeal(card.id)))) close()
  }

  return (
    <Dialog
      title={isEditing ? 'Редагування' : card.title}
      subtitle={stage && `Стадія: ${stage.name}`}
      maxWidth={620}
      onClose={onClose}
    >
      {(close) =>
        isEditing ? (
          <DealEditForm pipelineId={pipelineId} card={card} onDone={() => setEditing(false)} />
        ) : (
          <>
            <div className="lg-body crm-body">
              <DealFacts card={card} />
              <section className="kx-stack">
                <h3 className="crm-caption">Перемістити у стадію</h3>
                <div className="crm-row">
                  {stages.map((target) => (
                    <button
                      key={target.id}
                      type="button"
                      className="kx-chip crm-tinted deal-move"
                      style={tint(stageColor(target))}
                      aria-pressed={target === stage}
                      disabled={target === stage}
                      onClick={() => moves.choose(move, target.id, (to) => moveDeal(pipelineId, card.id, to))}
                    >
                      {target.name}
                    </button>
                  ))}
                </div>
              </section>
              <ErrorNote error={error ?? moves.error} />
            </div>
            <ViewFooter onEdit={() => setEditing(true)} onClose={close}>
              <div className="kx-dialog-aside">
                <DeleteButton disabled={isBusy || moves.isSaving(move)} onClick={() => remove(close)} />
              </div>
            </ViewFooter>
          </>
        )
      }
    </Dialog>
  )
}

/**
 * No time zone is given, so the day is the one in the browser's own zone: a time near midnight can
 * show different days to users in different zones.
 */
const shownDay = (time: string) => parseServerDate(time)?.toLocaleDateString('uk-UA')

/**
 * The sum is compared with null, so a deal worth 0 still shows its sum and only a missing one
 * becomes a dash. The other rows are left out when their field is empty.
 */
function DealFacts({ card }: { card: PipelineCardRecord }) {
  const channel = card.order_marketplace ? ` · ${channelLabel(card.order_marketplace)}` : ''
  return (
    <div className="kx-stack">
      {card.description && <p className="crm-text">{card.description}</p>}
      <InfoRow label="Сума" value={card.value_uah === null ? '—' : dealSum(card.value_uah)} />
      {card.order_id && <InfoRow label="Замовлення" value={`#${card.order_id}${channel}`} />}
      {card.assignee_label && <InfoRow label="Виконує" value={card.assignee_label} />}
      {card.due_at && <InfoRow label="Дедлайн" value={shownDay(card.due_at)} />}
      {card.closed_at && <InfoRow label="Закрито" value={shownDay(card.closed_at)} />}
    </div>
  )
}

interface EditProps extends Pick<Props, 'pipelineId'> {
  card: PipelineCardRecord
  /**
   * Called both after a successful save and on cancelling.
   */
  onDone: () => void
}
const FIELD_NAMES = { title: 'Назва', value_uah: 'Сума ₴', description: 'Опис' }

function DealEditForm({ pipelineId, card, onDone }: EditProps) {
  // Taken once, when the form appears. A board refreshed meanwhile changes card but not this, so
  // saveForm is given the values that the user really started from.
  const [opened] = useState(() => dealFields(card))
  const [title, setTitle] = useState(opened.title)
  const [sum, setSum] = useState(decimalComma(opened.value_uah ?? ''))
  const [description, setDescription] = useState(opened.description ?? '')
  const { write, isBusy } = useWrite()

  async function save() {
    // A description emptied or left with spaces only becomes null, not an empty string.
    const changed = { title: title.trim(), description: description.trim() || null, value_uah: parseAmount(sum) }
    // The opened values are spread first, so stage_id, which has no field in this form, goes along
    // unchanged.
    const form = { opened, typed: { ...opened, ...changed }, names: FIELD_NAMES }
    // chosenNow is called inside the callback, so the stage is looked up when the deal is written,
    // not when the form opened.
    const saving = () =>
      saveForm(dealIn(pipelineId, card.id), form, ({ stage_id, ...deal }) =>
        // It stays in the stage that the user is moving it to.
        saveDeal(card.id, { ...deal, stage_id: chosenNow(dealStageKey(card.id), stage_id) }),
      )
    // After a failure the form stays open with everything that was typed.
    if (await write(() => alerting('Помилка', saving()))) onDone()
  }

  return (
    <EditForm canSave={title.trim() !== '' && !isUnreadable(sum)} isBusy={isBusy} onSave={save} onCancel={onDone}>
      <TextField label="Назва" maxLength={300} autoFocus={!NO_AUTO_KEYBOARD} value={title} onChange={setTitle} />
      <AmountField label="Сума ₴" value={sum} onChange={setSum} />
      <TextAreaField label="Опис" rows={4} maxLength={5000} value={description} onChange={setDescription} />
    </EditForm>
  )
}
