import { Plus } from 'lucide-react'
import { useState } from 'react'
import { isRefusal, WordedRefusal } from '@/core/api/failures'
import { spokenText } from '@/core/api/pageWords'
import { ONLY_ONCE, useWrite } from '@/core/api/useWrite'
import { withInserted } from '@/core/draftText'
import { showToast } from '@/core/events'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import { DateField } from '@/ui_kit/DateField'
import { Field, TextAreaField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { dueFromField, TASK_PRESETS, type TaskCustomer, taskLinkOf } from './task'
import { createTask, tellUndated } from './taskData'
import './crm.css'

interface Props {
  customer: TaskCustomer
  orderHint?: { orderId: string | number; marketplace: string } | null
  onClose: () => void
  onSaved: () => void
}

/** A reminder about a buyer, made where the buyer is being looked at. */
export default function QuickTaskDialog({ customer, orderHint, onClose, onSaved }: Props) {
  const [text, setText] = useState('')
  const [due, setDue] = useState('')
  const { write, error, setError } = useWrite(ONLY_ONCE)
  const title = text.trim()
  const orderId = orderHint?.orderId

  async function save() {
    if (!title) return setError('Опиши задачу')
    const task = { title, due_at: dueFromField(due), ...taskLinkOf(customer, orderId) }
    const add = async () => {
      await createTask(task).catch((problem) => {
        throw isRefusal(problem) ? new WordedRefusal(problem.status, spokenText(problem)) : problem
      })
      if (task.due_at) showToast({ ok: true, title: 'Задачу додано', text: title })
      else tellUndated()
    }
    if (await write(add)) onSaved()
  }

  return (
    <FormDialog
      icon={Plus}
      title="Нова задача"
      subtitle={`Про «${customer.name || customer.phone || 'покупця'}»${orderId ? ` · замовлення #${orderId}` : ''}`}
      maxWidth={460}
      zIndex={1500}
      submitLabel="Додати"
      canSubmit={title !== ''}
      error={error}
      onSubmit={save}
      onClose={onClose}
    >
      <div className="kx-field">
        <span className="lg-label lg-label--soft">Швидкі шаблони</span>
        <div className="crm-row">
          {TASK_PRESETS.map((preset) => (
            <ChoiceChip key={preset} isOn={preset === text} onClick={() => setText(withInserted(text, preset))}>
              {preset}
            </ChoiceChip>
          ))}
        </div>
      </div>
      <TextAreaField
        label="Опис задачі"
        placeholder="Напр. Подзвонити уточнити адресу"
        rows={3}
        maxLength={500}
        autoFocus={!NO_AUTO_KEYBOARD}
        value={text}
        onChange={setText}
      />
      <Field label="Нагадати (опціонально)">
        {(control) => <DateField {...control} hasTime emptyText="не вказано" value={due} onChange={setDue} />}
      </Field>
    </FormDialog>
  )
}
