/*
 * Offers reply templates in a popover by the composer, where they can be inserted, added, changed
 * and deleted. The panel shows either the list or the editor, depending on whether a form is set.
 * A chosen template is filled with the client's name, the popover closes, and the text goes to the
 * composer. The editor keeps its unsaved form under a key of its own, so closing the popover does
 * not lose it; cancelling or a successful save does drop it.
 */
import { NotebookText, Pencil, Plus, Trash2 } from 'lucide-react'
import { useRef, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { useKept } from '@/core/useKept'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { Popover } from '@/ui_kit/Popover'
import { saveForm } from '@/ui_kit/saveForm'
import { Button, focusOnce, IconButton } from '../consoleParts'
import { filledTemplate } from './inbox'
import {
  addTemplate,
  deleteTemplate,
  rereadTemplates,
  saveTemplate,
  type TemplateForm,
  templateIn,
  useTemplates,
} from './inboxData'

interface Props {
  /** What the composer holds. */
  text: string
  clientName: string | undefined
  onInsert: (text: string) => void
}

/**
 * The fields' names in the operator's language, handed to saveForm along with the form.
 */
const NAMES = { label: 'Назва', text: 'Текст шаблону' }

function TemplateEditor({ first, onClose }: { first: TemplateForm; onClose: () => void }) {
  const { id } = first
  // A stored template is kept by its id, a new one by the text it began with, so a blank one and
  // one begun from the composer do not share a form. The opened state is kept beside the typed
  // one: an edit resumed later is still measured against the template as it was when editing
  // began.
  const [kept, setKept, drop] = useKept(`support-template:${id ?? first.text}`, { opened: first, form: first })
  const { opened, form } = kept
  // Merges one field into the latest kept form and leaves the opened state untouched.
  const change = (part: Partial<typeof form>) => setKept((now) => ({ ...now, form: { ...now.form, ...part } }))
  // Only a new template gets a reread of the list. An existing one is looked up by its id when it
  // is saved.
  const { write, isBusy, error, setError } = useWrite({
    otherwise: 'Не вдалося зберегти',
    reread: id ? undefined : rereadTemplates,
  })
  // For the cancel button alone. Closing the popover does not come through here, which is why the
  // typed form survives that.
  function leave() {
    drop()
    onClose()
  }
  // A label or text of nothing but spaces stops here with an error and no request. The check
  // trims, but what is sent keeps its spaces as typed.
  async function save() {
    if (!form.label.trim() || !form.text.trim()) return setError('Вкажіть назву і текст')
    // With an id the form goes through saveForm, which gets the current template, the opened state
    // and the typed one, and hands the whole to saveTemplate. Without an id it is added as new.
    // The kept form is dropped after either has succeeded, so a failure leaves it in place.
    const send = async () => {
      if (id) await saveForm(templateIn(id), { opened, typed: form, names: NAMES }, (whole) => saveTemplate(id, whole))
      else await addTemplate(form)
      drop(kept)
    }
    if (await write(send)) onClose()
  }
  return (
    <>
      <input
        ref={focusOnce}
        className="lg-input adm-in"
        placeholder="Назва"
        aria-label="Назва"
        data-replaced={form.label === first.label}
        value={form.label}
        onChange={({ target }) => change({ label: target.value })}
      />
      <textarea
        className="lg-input adm-in"
        rows={4}
        placeholder="Текст шаблону"
        aria-label="Текст шаблону"
        value={form.text}
        onChange={({ target }) => change({ text: target.value })}
      />
      <ErrorNote error={error} />
      <div className="adm-row">
        <Button onClick={leave}>Скасувати</Button>
        <Button className="primary" disabled={isBusy} onClick={save}>
          Зберегти
        </Button>
      </div>
    </>
  )
}

function TemplatePanel({ text, clientName, onInsert }: Props) {
  const read = useTemplates()
  const removal = useWrite({ notice: 'Шаблон не видалено' })
  const [form, setForm] = useState<TemplateForm | null>(null)
  // What the composer holds can become a template. A text of 100 characters gives a form with its
  // first 40 as the label and the full 100 as the text, both open to change before saving.
  const typed = text.trim()
  // Stands after the hooks, which must run in the same order at each render, whether the list or
  // the editor is shown.
  if (form) return <TemplateEditor first={form} onClose={() => setForm(null)} />
  return (
    <>
      <Loaded read={read}>
        {({ items }) => (
          <ul className="adm-list">
            {items.map((template) => (
              <li key={template.id} className="adm-row">
                <button
                  type="button"
                  className="adm-bare adm-stack adm-grow"
                  title="Вставити в поле"
                  onClick={() => onInsert(filledTemplate(template.text, clientName))}
                >
                  <b>{template.label}</b>
                  <span className="adm-dim adm-cut">{template.text}</span>
                </button>
                <IconButton icon={Pencil} className="adm-plain" title="Змінити" onClick={() => setForm(template)} />
                <IconButton
                  icon={Trash2}
                  className="adm-plain"
                  title="Видалити"
                  onClick={() =>
                    removal.write(() => deleteTemplate(template.id), {
                      key: template.id,
                      undo: () => ({
                        done: `«${template.label}» видалено`,
                        // Undoing adds the template anew from its label and text; the old id is
                        // not passed on.
                        back: () => addTemplate({ label: template.label, text: template.text }),
                      }),
                    })
                  }
                />
              </li>
            ))}
          </ul>
        )}
      </Loaded>
      <div className="adm-row">
        <Button icon={Plus} onClick={() => setForm({ label: '', text: '' })}>
          Новий
        </Button>
        {typed && (
          <Button onClick={() => setForm({ label: typed.slice(0, 40), text: typed })}>Зберегти текст із поля</Button>
        )}
      </div>
    </>
  )
}

export function SupportTemplatePicker({ onInsert, ...props }: Props) {
  // The popover is placed by this button.
  const button = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  // Closes first and inserts second. The composer puts the focus into its field only in the next
  // frame, so the closing popover does not take it away again.
  function handleInsert(text: string) {
    setOpen(false)
    onInsert(text)
  }
  return (
    <>
      <IconButton
        ref={button}
        icon={NotebookText}
        title="Шаблони відповідей"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      />
      {isOpen && (
        <Popover anchor={button} side="above" label="Шаблони" className="adm-templates" onClose={() => setOpen(false)}>
          <p className="adm-row">
            <b className="adm-grow">Шаблони</b> <span className="adm-dim">{'{ІМʼЯ}'} — імʼя клієнта</span>
          </p>
          <TemplatePanel {...props} onInsert={handleInsert} />
        </Popover>
      )}
    </>
  )
}
