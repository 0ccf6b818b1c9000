/*
 * A form dialog that adds a deal to a board. The fields are kept as the strings that were typed or
 * picked, and are turned into the values of the request only on submitting. The result of the
 * write is returned to FormDialog through onSubmit; nothing here closes the dialog itself.
 */
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { parseAmount } from '@/core/format'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { FieldRow, SelectField, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { AmountField } from '@/ui_kit/NumberFields'
import { DescriptionField } from '../MentionTextarea'
import { chosenOf, optionsOf, type PipelineStageRecord } from '../pipeline'
import { createDeal, rereadBoard } from '../pipelineData'

interface Props {
  pipelineId: number
  stages: readonly PipelineStageRecord[]
  onClose: () => void
}

export default function NewDealDialog({ pipelineId, stages, onClose }: Props) {
  const [title, setTitle] = useState('')
  const [stageChoice, setStageChoice] = useState('')
  const [sum, setSum] = useState('')
  const [description, setDescription] = useState('')
  const { write, isBusy, error, setError } = useWrite({ otherwise: byStatus, staysBusy: true, reread: rereadBoard })
  // The choice is an id as a string, empty until something is picked. It is resolved against the
  // current stages on each render, and the select shows the resulting stage rather than the raw
  // choice.
  const stage = chosenOf(stages, stageChoice)

  function save() {
    // The submit button depends on the name alone, so a missing stage, as on a board without any,
    // is caught here before anything is sent.
    if (!stage) return setError('Обери стадію')
    // Text of spaces only counts as no description and is sent as null.
    const fields = { title: title.trim(), description: description.trim() || null, value_uah: parseAmount(sum) }
    return write(() => createDeal({ pipeline_id: pipelineId, stage_id: stage.id, ...fields }))
  }

  return (
    <FormDialog
      // Or Enter after the name would make the deal without its sum.
      isFinal
      icon={Plus}
      title="Нова угода"
      submitLabel="Створити"
      busyLabel="…"
      canSubmit={title.trim() !== ''}
      isBusy={isBusy}
      error={error}
      onSubmit={save}
      onClose={onClose}
    >
      <TextField
        label="Назва"
        placeholder="Напр. Іван Петренко — опт, 50 шт."
        autoFocus={!NO_AUTO_KEYBOARD}
        value={title}
        onChange={setTitle}
      />
      <FieldRow>
        <SelectField label="Стадія" options={optionsOf(stages)} value={String(stage?.id)} onChange={setStageChoice} />
        <AmountField label="Сума угоди (₴, опційно)" placeholder="1500" value={sum} onChange={setSum} />
      </FieldRow>
      <DescriptionField
        placeholder="Напр. @Олена підготуй рахунок до пʼятниці"
        value={description}
        onChange={setDescription}
      />
    </FormDialog>
  )
}
