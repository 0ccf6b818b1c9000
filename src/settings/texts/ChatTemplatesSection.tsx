/*
 * Lists the chat templates, each as a card or, when its id is the open one, as an editor in the
 * same place. Above the list stand an offer of ready templates, the form for a new one, and
 * editors for text typed over templates that no longer exist. All of them work from the one list
 * read by `useTemplates`; the writes go through the functions of `textsData`.
 */
import { Pencil, Plus, Star, Trash2 } from 'lucide-react'
import { useReducer, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { readKept } from '@/core/kept'
import { readText, writeText } from '@/core/storage'
import { useKeptNames } from '@/core/useKept'
import { Button } from '@/ui_kit/Button'
import { IconButton } from '@/ui_kit/IconButton'
import { Loaded } from '@/ui_kit/Loaded'
import { type ChatTemplateRecord, chosenLabels, VIBER_FILTERS } from '../chatTemplate'
import { UnsavedHint } from '../sectionParts'
import { useOpenRow } from '../useOpenRow'
import { ChatTemplateEditor, type EditedTemplate, NewChatTemplate } from './ChatTemplateEditor'
import { addTemplate, addViberPresets, deleteTemplate, templateDraft, templateKey, useTemplates } from './textsData'
import './texts.css'

export default function ChatTemplatesSection() {
  const templates = useTemplates()
  // The count is the key of the form for a new template. Going from 0 to 1 makes React mount a
  // fresh form, so nothing of the added template's local state remains.
  const [added, countAdded] = useReducer((count: number) => count + 1, 0)
  const { openKey, open, close } = useOpenRow<number>()
  return (
    <div className="settings-stack">
      <p className="settings-quiet">
        Шаблони швидких відповідей у чатах. Підстановка: <code>{'{CUSTOMER}'}</code> — ім'я клієнта,{' '}
        <code>{'{LINK}'}</code> — посилання на відгук. Позначте «на кнопці Viber», щоб текст копіювався із замовлення.
      </p>
      {templates.data?.items.every(({ viber_on }) => !viber_on) && <PresetsOffer />}
      <NewChatTemplate key={added} onSaved={countAdded} />
      {templates.data && <TypedOverDeleted items={templates.data.items} />}
      <Loaded read={templates} isEmpty={({ items }) => items.length === 0} empty="Шаблонів ще немає">
        {({ items }) =>
          items.map((one) =>
            one.id === openKey ? (
              <ChatTemplateEditor
                key={one.id}
                initial={one}
                onSaved={() => close(one.id)}
                onCancel={() => close(one.id)}
              />
            ) : (
              <TemplateCard key={one.id} template={one} onEdit={() => open(one.id)} />
            ),
          )
        }
      </Loaded>
    </div>
  )
}

/** What was typed over a template that a colleague has deleted stays until its writer gives it up. */
function TypedOverDeleted({ items }: { items: ChatTemplateRecord[] }) {
  // An empty id gives the common start of the keys, and the names that come back are ids as
  // strings, hence `String(id)` below and `Number(name)` on the way to the editor.
  return useKeptNames(templateKey('')).map((name) => {
    // The list has no record to start the editor from any more, so its fields come from what was
    // kept together with the typed text.
    const opened = readKept<{ opened: Omit<EditedTemplate, 'id'> }>(templateKey(name))?.opened
    // A template still in the list shows its unsaved text through its own card or editor. With ids
    // 4 and 5 in the list and kept names '5' and '7', only '7' gets an editor here.
    if (!opened || items.some(({ id }) => String(id) === name)) return null
    // No row is open for this id, so there is nothing to close and both callbacks are empty; the
    // editor itself gives up the kept text on cancel.
    return (
      <ChatTemplateEditor key={name} initial={{ ...opened, id: Number(name) }} onSaved={() => {}} onCancel={() => {}} />
    )
  })
}

/**
 * Rendered only once the list has loaded and no template in it is on the Viber button. `every` is
 * true for an empty list, so a shop without templates gets the offer too.
 */
function PresetsOffer() {
  // The function form reads the storage once, on mount, and not at each render.
  const [isDismissed, setDismissed] = useState(() => Boolean(readText('kx_viber_presets_dismissed')))
  const { write, isBusy } = useWrite()
  function dismiss() {
    // The stored mark keeps the offer hidden on later visits, and the state hides it at once. Any
    // non-empty text would do, since the reader only turns it into a boolean.
    writeText('kx_viber_presets_dismissed', '1')
    setDismissed(true)
  }
  if (isDismissed) return null
  return (
    <aside className="settings-stack texts-answer">
      <p>
        Готові шаблони для кнопки Viber: прийнято Новою поштою, прийнято в точку видачі Розетки, відправлено, прохання
        про відгук. Текст потім можна змінити.
      </p>
      <div className="settings-wrap">
        <Button icon={Plus} size="lg" kind="primary" disabled={isBusy} onClick={() => write(addViberPresets)}>
          Додати
        </Button>
        <Button size="lg" kind="ghost" onClick={dismiss}>
          Не зараз
        </Button>
      </div>
    </aside>
  )
}

function TemplateCard({ template, onEdit }: { template: ChatTemplateRecord; onEdit: () => void }) {
  // Every card has a write of its own, so a deletion under way disables the button of that card
  // alone.
  const { write, isBusy } = useWrite()
  // Joins the labels of all filters into one line. An empty result means no filter is set, which
  // the card words as «до всіх замовлень».
  const chosen = VIBER_FILTERS.flatMap((group) => chosenLabels(template, group)).join(', ')
  return (
    <article className="settings-box texts-template" aria-label={template.label}>
      <div className="settings-item">
        {template.is_review_request && <Star size={14} aria-label="Прохання про відгук" />}
        <div>
          <b>{template.label}</b>
        </div>
        <IconButton icon={Pencil} title="Редагувати" onClick={onEdit} />
        <IconButton
          icon={Trash2}
          title="Видалити"
          disabled={isBusy}
          onClick={() =>
            write(() => deleteTemplate(template.id), {
              undo: () => ({
                done: `Шаблон «${template.label}» видалено`,
                // Undoing adds the template again from the draft of the record this card was
                // rendered with; it is a new addition, not a return of the deleted record.
                back: () => addTemplate(templateDraft(template)),
              }),
            })
          }
        />
      </div>
      <p className="settings-lines settings-quiet">{template.text}</p>
      {template.viber_on && <small>На кнопці Viber{chosen ? `: ${chosen}` : ', до всіх замовлень'}</small>}
      <UnsavedHint name={templateKey(template.id)} />
    </article>
  )
}
