import { Check, Plus } from 'lucide-react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { toggled } from '@/core/collections'
import { useKeptChanges } from '@/core/useKeptChanges'
import { useKeptText } from '@/core/useKeptText'
import { Button } from '@/ui_kit/Button'
import { CheckLine } from '@/ui_kit/CheckLine'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { overLatest } from '@/ui_kit/ownChanges'
import { useInsertion } from '@/ui_kit/useInsertion'
import {
  type ChatTemplateDraft,
  type ChatTemplateRecord,
  chosenLabels,
  spelledTemplate,
  VIBER_FILTERS,
  VIBER_TEMPLATE_VARIABLES,
} from '../chatTemplate'
import { ToggleChip } from '../SettingsRow'
import { CancelButton, ChoiceGroup, LineInput, SectionForm } from '../sectionParts'
import { readTemplate, rereadTemplates, saveTemplate, templateKey } from './textsData'
import { ViberPreview } from './ViberPreview'

export type EditedTemplate = ChatTemplateDraft & Pick<ChatTemplateRecord, 'id'>

const draftOf = (template?: ChatTemplateDraft): ChatTemplateDraft => ({
  label: template?.label ?? '',
  text: template?.text ?? '',
  viber_on: template?.viber_on ?? false,
  viber_statuses: template?.viber_statuses ?? [],
  viber_payments: template?.viber_payments ?? [],
  viber_carriers: template?.viber_carriers ?? [],
})

const NAMES = {
  label: 'Назва шаблону',
  text: 'Текст',
  viber_on: 'Показувати на кнопці Viber',
  ...Object.fromEntries(VIBER_FILTERS.map(({ name, caption }) => [name, caption])),
}
function textOf(field: string, chosen: unknown) {
  const filter = VIBER_FILTERS.find(({ name }) => name === field)
  return filter && (chosenLabels({ [filter.name]: chosen as string[] }, filter).join(', ') || 'будь-який')
}

const BLANK = draftOf()
function useDraft(initial: EditedTemplate | undefined) {
  const over = useKeptChanges(templateKey(initial?.id ?? ''), draftOf(initial))
  // Whoever has only looked at the choices of a new one has written nothing.
  const isBegun = ({ label, text }: ChatTemplateDraft) => label !== '' || text !== ''
  const [form, setForm, dropForm] = useKeptText(templateKey('new'), BLANK, isBegun)
  if (initial) return over
  const change = (part: Partial<ChatTemplateDraft>) => setForm((now) => ({ ...now, ...part }))
  return { form, opened: BLANK, change, drop: () => dropForm(form), giveUp: dropForm }
}

interface Props {
  initial?: EditedTemplate
  onSaved: () => void
  onCancel?: () => void
}
export function ChatTemplateEditor({ initial, onSaved, onCancel }: Props) {
  const { form: draft, opened, change, drop, giveUp } = useDraft(initial)
  const { insert, field } = useInsertion(draft.text, (text) => change({ text }))
  const { write, isBusy, error } = useWrite({ otherwise: byStatus, reread: initial ? undefined : rereadTemplates })
  const label = draft.label.trim()

  async function save() {
    // As it will be stored: else the user's own text, saved again after a lost answer, is taken for a colleague's.
    const typed = { ...draft, label, text: spelledTemplate(draft.text) }
    if (!initial) return saveTemplate(undefined, typed).then(() => drop())
    const read = async () => {
      const now = await readTemplate(initial.id)
      return now && draftOf(now)
    }
    const lists = VIBER_FILTERS.map(({ name }) => name)
    const { whole } = await overLatest({ opened, typed, read, lists, emptyIsAll: lists, names: NAMES, textOf })
    await saveTemplate(initial.id, whole)
    drop()
  }
  async function handleSave() {
    if (await write(save)) onSaved()
  }

  return (
    <SectionForm
      className="settings-stack settings-box"
      aria-label={initial?.label ?? 'Новий шаблон'}
      data-kept
      onSubmit={handleSave}
    >
      <LineInput
        label="Назва шаблону"
        autoFocus={Boolean(initial)}
        value={draft.label}
        onChange={(label) => change({ label })}
      />
      <textarea
        {...field}
        className="lg-input"
        aria-label="Текст"
        placeholder="Текст"
        rows={draft.viber_on ? 5 : 3}
        value={draft.text}
        onChange={({ target }) => change({ text: target.value })}
      />
      <CheckLine checked={draft.viber_on} onChange={(viber_on) => change({ viber_on })}>
        Показувати на кнопці Viber у замовленні
      </CheckLine>
      {draft.viber_on && (
        <>
          <div className="settings-wrap">
            {Object.entries(VIBER_TEMPLATE_VARIABLES).map(([key, name]) => (
              <ToggleChip key={key} on={false} title={`Вставити {${key}}`} onClick={() => insert(`{${key}}`, true)}>
                {name}
              </ToggleChip>
            ))}
          </div>
          {VIBER_FILTERS.map(({ name, caption, values }) => (
            <ChoiceGroup key={name} caption={draft[name].length > 0 ? caption : `${caption}: будь-який`}>
              <div className="settings-wrap">
                {Object.entries(values).map(([key, text]) => (
                  <ToggleChip
                    key={key}
                    on={draft[name].includes(key)}
                    onClick={() => change({ [name]: toggled(draft[name], key) })}
                  >
                    {text}
                  </ToggleChip>
                ))}
              </div>
            </ChoiceGroup>
          ))}
          <ViberPreview draft={draft} />
        </>
      )}
      <ErrorNote error={error} />
      <div className="settings-wrap">
        <Button type="submit" size="lg" kind="primary" disabled={isBusy || !label || !draft.text.trim()}>
          {initial ? <Check size={15} /> : <Plus size={15} />}
          {initial ? 'Зберегти' : 'Додати'}
        </Button>
        {onCancel && (
          <CancelButton
            onClick={() => {
              giveUp()
              onCancel()
            }}
          />
        )}
      </div>
    </SectionForm>
  )
}
