/*
 * Edits a stage of a board, or creates one when no stage is given. All settings live in one state
 * object. A new stage is posted directly, while a known one is saved through saveForm along with
 * its settings as they were at opening. Deleting needs either a stage that takes over the cards
 * or, for an empty stage, a confirmation.
 */
import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { CheckLine } from '@/ui_kit/CheckLine'
import { DeleteButton } from '@/ui_kit/DeleteButton'
import { SelectField, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { saveForm } from '@/ui_kit/saveForm'
import { NEW_STAGE, optionsOf, type PipelineStageRecord, STAGE_COLORS, type StageSettings } from '../pipeline'
import { createStage, deleteStage, rereadBoard, saveStage, stageIn, stageSettings } from '../pipelineData'
import { tint } from '../tint'

const NAMES = { name: 'Назва', color: 'Колір', is_won: 'Won-стадія', is_lost: 'Lost-стадія' }

interface Props {
  /** None: a new one. */
  stage: PipelineStageRecord | null
  pipelineId: number
  /**
   * Includes the stage being edited, which is filtered out of the choices for its cards.
   */
  allStages: readonly PipelineStageRecord[]
  onClose: () => void
}

export default function PipelineStageDialog({ stage, pipelineId, allStages, onClose }: Props) {
  // Stays as it was at the first render, even if the board is refreshed while the dialog is open.
  // For a known stage this is the whole record, so save narrows it with stageSettings.
  const [opened] = useState<StageSettings>(stage ?? NEW_STAGE)
  const [{ name, color, is_won, is_lost }, setSettings] = useState(opened)
  const [cardsTo, setCardsTo] = useState('')
  const { write, isBusy, error, setError } = useWrite({ otherwise: byStatus, staysBusy: true })
  // Merges into the latest state, so fields not named keep their value. The two check lines use it
  // to exclude each other: ticking won on a lost stage sends is_won true and is_lost false, while
  // unticking won leaves is_lost as it was.
  const change = (fields: Partial<StageSettings>) => setSettings((known) => ({ ...known, ...fields }))

  async function save() {
    const settings = { name: name.trim(), color, is_won, is_lost }
    // Only the creation hands rereadBoard to write.
    if (!stage) return write(() => createStage(pipelineId, settings), { reread: rereadBoard })
    const form = { opened: stageSettings(opened), typed: settings, names: NAMES }
    return write(() => saveForm(stageIn(pipelineId, stage.id), form, (whole) => saveStage(stage.id, whole)))
  }
  // Works with the stored record: the question names the stage as it is saved, not as it may have
  // been retyped in the form.
  async function remove({ id, name: stored, cards_count }: PipelineStageRecord) {
    // With 3 cards and no target this stops with a message. With a target picked there is no
    // further question, and the confirmation below is for an empty stage only.
    if (cards_count > 0 && !cardsTo) return setError(`У стадії ${cards_count} карток — обери куди їх перенести`)
    if (cards_count === 0 && !confirm(`Видалити стадію «${stored}»?`)) return
    // An empty choice must become undefined, since Number('') is 0 and would be sent as a stage
    // id.
    if (await write(() => deleteStage(id, cardsTo ? Number(cardsTo) : undefined))) onClose()
  }

  return (
    <FormDialog
      title={stage ? `Стадія: ${stage.name}` : 'Нова стадія'}
      maxWidth={500}
      submitLabel={stage ? 'Зберегти' : 'Створити'}
      busyLabel="…"
      canSubmit={name.trim() !== ''}
      isBusy={isBusy}
      error={error}
      actions={stage && <DeleteButton disabled={isBusy} onClick={() => remove(stage)} />}
      onSubmit={save}
      onClose={onClose}
    >
      <TextField
        label="Назва"
        placeholder="Прохолоджується..."
        autoFocus={!NO_AUTO_KEYBOARD}
        value={name}
        onChange={(typed) => change({ name: typed })}
      />
      <div className="kx-field">
        <span className="lg-label lg-label--soft">Колір</span>
        <div className="crm-row">
          {STAGE_COLORS.map((offered) => (
            <button
              key={offered}
              type="button"
              className="deal-swatch"
              style={tint(offered)}
              aria-label={`Колір ${offered}`}
              aria-pressed={offered === color}
              onClick={() => change({ color: offered })}
            />
          ))}
        </div>
      </div>
      <CheckLine checked={is_won} onChange={(isOn) => change({ is_won: isOn, is_lost: is_lost && !isOn })}>
        Won-стадія (виконані угоди) — рахуються як успіх
      </CheckLine>
      <CheckLine checked={is_lost} onChange={(isOn) => change({ is_lost: isOn, is_won: is_won && !isOn })}>
        Lost-стадія (скасовані угоди) — рахуються як втрата
      </CheckLine>
      {stage && stage.cards_count > 0 && (
        <SelectField
          label={`При видаленні — куди перенести ${stage.cards_count} карток`}
          options={[['', '— обери стадію —'], ...optionsOf(allStages.filter(({ id }) => id !== stage.id))]}
          value={cardsTo}
          onChange={setCardsTo}
        />
      )}
    </FormDialog>
  )
}
