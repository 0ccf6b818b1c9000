/*
 * Lets the stages of the board be added, renamed and deleted in a dialog. The list comes from
 * useStages. Adding and renaming share one write object, so a failure of either appears in the
 * note under the form, and a running one disables the button for adding. Deleting takes its own
 * path and reports a failure in an alert.
 */
import { Pencil, Plus, Settings2, Trash2 } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { Button } from '@/ui_kit/Button'
import { Dialog } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IconButton } from '@/ui_kit/IconButton'
import { Loaded } from '@/ui_kit/Loaded'
import { Pill } from '@/ui_kit/Pill'
import { LineInput } from '../LineEditor'
import { Rows } from '../pieces'
import { addStage, deleteStage, renameStage, useProductionWrite, useStages } from '../productionData'
import type { ProductionStageRecord } from '../records'
import { StageDot } from './ConveyorColumn'

export function StagesEditor({ onClose }: { onClose: () => void }) {
  const stages = useStages()
  const [newName, setNewName] = useState('')
  // isBusy disables only the submit button; the icons in the rows stay active.
  const { write, isBusy, error } = useProductionWrite()

  async function add(event: FormEvent) {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault()
    const name = newName.trim()
    // A name of spaces only is ignored. After a successful save the field is cleared only if it
    // still holds what was submitted: if "Sewing" is typed while "Cutting" is being saved,
    // "Sewing" stays. The comparison uses the untrimmed text, as that is what the field holds.
    if (name && (await write(() => addStage(name)))) setNewName((now) => (now === newName ? '' : now))
  }
  function rename({ id, name }: ProductionStageRecord) {
    // A cancelled prompt gives null, which ?. turns into undefined. That, an empty name and an
    // unchanged one all end without a request.
    const typed = prompt('Назва етапу:', name)?.trim()
    // The stage's id is the key, so renames of different stages can be told apart.
    if (typed && typed !== name) void write(() => renameStage(id, typed), { key: id })
  }
  function remove({ id, name }: ProductionStageRecord) {
    // deleteStage is called outside write, so its rejection has to be caught here; neither isBusy
    // nor the error note knows of it.
    if (confirm(`Видалити етап «${name}»? Замовлення з нього перейдуть на перший етап.`))
      deleteStage(id).catch((problem) => alert(errorText(problem, 'Помилка')))
  }

  return (
    <Dialog
      icon={Settings2}
      title="Етапи конвеєра"
      subtitle="Налаштуй стадії виробничого процесу"
      maxWidth={460}
      onClose={onClose}
    >
      <div className="lg-body prod-body">
        <Loaded read={stages}>
          {({ items }) => (
            <Rows>
              {items.map((stage) => (
                <li key={stage.id}>
                  <span className="kx-wrap">
                    <StageDot stage={stage} /> {stage.name} {stage.is_final && <Pill tone="positive">ФІНАЛ</Pill>}
                  </span>
                  <IconButton icon={Pencil} title={`Перейменувати: ${stage.name}`} onClick={() => rename(stage)} />
                  <IconButton icon={Trash2} isDanger title={`Видалити: ${stage.name}`} onClick={() => remove(stage)} />
                </li>
              ))}
            </Rows>
          )}
        </Loaded>
        <form className="prod-fields" onSubmit={add}>
          <LineInput
            label="Новий етап"
            placeholder="Новий етап"
            inputMode="text"
            className=""
            value={newName}
            onChange={setNewName}
          />
          <Button type="submit" icon={Plus} size="lg" kind="primary" disabled={isBusy}>
            Додати
          </Button>
        </form>
        <ErrorNote error={error} />
      </div>
    </Dialog>
  )
}
