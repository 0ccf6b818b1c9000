/*
 * Edits a chat template, either a stored one or a new one, through the same `TemplateForm`. The
 * two wrappers differ in where the draft lives: `ChatTemplateEditor` takes it from
 * `useRecordForm`, `NewChatTemplate` from a kept text under a fixed name. Both hand down `change`,
 * `save`, `isBusy` and `error`. The form tidies the texts on submit, passes them to `save` as a
 * part, and calls `onSaved` only when that resolves to true.
 */
import { Check, Plus } from 'lucide-react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { toggled } from '@/core/collections'
import { useKeptText } from '@/core/useKeptText'
import { Button } from '@/ui_kit/Button'
import { CheckLine } from '@/ui_kit/CheckLine'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { useInsertion } from '@/ui_kit/useInsertion'
import { useRecordForm } from '@/ui_kit/useRecordForm'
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
import { addTemplate, rereadTemplates, saveTemplate, templateDraft, templateIn } from './textsData'
import { ViberPreview } from './ViberPreview'

export type EditedTemplate = ChatTemplateDraft & Pick<ChatTemplateRecord, 'id'>

/**
 * Captions by draft field. Those of the filters are built from VIBER_FILTERS, so a filter added
 * there gets its caption without a change here.
 */
const NAMES = {
  label: 'Назва шаблону',
  text: 'Текст',
  viber_on: 'Показувати на кнопці Viber',
  ...Object.fromEntries(VIBER_FILTERS.map(({ name, caption }) => [name, caption])),
}
/**
 * Gives undefined for a field that is no filter, such as `label`. For a filter it joins the chosen
 * labels, and an empty choice gives '' and so falls through to «будь-який».
 */
function textOf(field: string, chosen: unknown) {
  const filter = VIBER_FILTERS.find(({ name }) => name === field)
  return filter && (chosenLabels({ [filter.name]: chosen as string[] }, filter).join(', ') || 'будь-який')
}

/**
 * Serves both as `lists` and as `emptyIsAll`: a filter with nothing chosen limits nothing, which
 * is the widest choice and not the narrowest.
 */
const LISTS = VIBER_FILTERS.map(({ name }) => name)

interface EditorProps {
  initial: EditedTemplate
  onSaved: () => void
  onCancel: () => void
}
export function ChatTemplateEditor({ initial, onSaved, onCancel }: EditorProps) {
  // `giveUp` is taken out for the cancel button; the rest goes on to `TemplateForm` as its props.
  const { form, giveUp, ...editing } = useRecordForm(templateIn(initial.id), templateDraft(initial), {
    lists: LISTS,
    emptyIsAll: LISTS,
    names: NAMES,
    textOf,
    send: (whole) => saveTemplate(initial.id, whole),
    otherwise: byStatus,
  })
  // Closing alone would leave the typed text kept, so it is given up first. Where the parent
  // passes an empty `onCancel`, `giveUp` is all that cancelling does.
  function handleCancel() {
    giveUp()
    onCancel()
  }
  return <TemplateForm {...editing} title={initial.label} draft={form} onSaved={onSaved} onCancel={handleCancel} />
}

const BLANK = templateDraft()
/** Whoever has only looked at the choices of a new one has written nothing. */
const isBegun = ({ label, text }: ChatTemplateDraft) => label !== '' || text !== ''

export function NewChatTemplate({ onSaved }: Pick<EditorProps, 'onSaved'>) {
  // `isBegun` looks at the two texts only: a draft with the Viber box ticked but no label and no
  // text does not count as begun.
  const [draft, setDraft, drop] = useKeptText('template:new', BLANK, isBegun)
  const { write, ...writing } = useWrite({ otherwise: byStatus, reread: rereadTemplates })
  // Merges into the latest draft rather than the rendered one, so two changes made before the next
  // render both hold.
  const change = (part: Partial<ChatTemplateDraft>) => setDraft((now) => ({ ...now, ...part }))
  // `part` is spread last, so the trimmed label and the respelled text replace the typed ones in
  // what is sent.
  const save = (part: Partial<ChatTemplateDraft>) =>
    write(async () => {
      await addTemplate({ ...draft, ...part })
      // Reached only after the template was added. When `addTemplate` throws, this is skipped and
      // the typed text survives for another try.
      drop(draft)
    })
  return <TemplateForm {...writing} draft={draft} change={change} save={save} onSaved={onSaved} />
}

interface FormProps extends Pick<EditorProps, 'onSaved'> {
  /** Of a stored one. */
  title?: string
  draft: ChatTemplateDraft
  change: (part: Partial<ChatTemplateDraft>) => void
  /** `part`: how some texts are stored. */
  save: (part: Partial<ChatTemplateDraft>) => Promise<boolean>
  isBusy: boolean
  error: string | null
  onCancel?: () => void
}
/**
 * `title` tells the two uses apart: without one the form is for a new template, so the button says
 * «Додати» and the label field does not take the focus.
 */
function TemplateForm({ title, draft, change, save, isBusy, error, onSaved, onCancel }: FormProps) {
  const { insert, field } = useInsertion(draft.text, (text) => change({ text }))
  // Used for the check as well as for saving: ' Оплата ' is stored as 'Оплата', and a label of
  // spaces alone becomes '' and keeps the button disabled.
  const label = draft.label.trim()
  async function handleSave() {
    // When `save` gives false the form stays as it is, with the message from `error` under it.
    if (await save({ label, text: spelledTemplate(draft.text) })) onSaved()
  }
  return (
    <SectionForm
      className="settings-stack settings-box"
      aria-label={title ?? 'Новий шаблон'}
      data-kept
      onSubmit={handleSave}
    >
      <LineInput
        label="Назва шаблону"
        autoFocus={title !== undefined}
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
          {title === undefined ? <Plus size={15} /> : <Check size={15} />}
          {title === undefined ? 'Додати' : 'Зберегти'}
        </Button>
        {onCancel && <CancelButton onClick={onCancel} />}
      </div>
    </SectionForm>
  )
}
