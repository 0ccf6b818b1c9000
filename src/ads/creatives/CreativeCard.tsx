/*
 * Shows one creative as a tile: its picture opens it large, and below are either its details or a
 * form for its title and product. The parent decides which of the two appears through isEdited,
 * and both ask for the switch through onEdit. Saving, archiving and restoring all go through
 * changeCreative, which refreshes the library afterwards, so the tile gets its new values from the
 * list and not from its own state.
 */
import { Archive, ArchiveRestore, Download, Pencil } from 'lucide-react'
import { dotted } from '@/core/format'
import { ownChanges } from '@/core/merged'
import { safeHref } from '@/core/safeLink'
import { useKept } from '@/core/useKept'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { Pill } from '../AdsControls'
import type { AdProjectRecord } from '../adProject'
import type { CreativeRecord } from '../creative'
import { changeCreative } from '../creativeData'
import { Field, Figure } from '../hub/parts'
import type { Toast } from '../hub/tabs'
import { useToastedWrite } from '../hub/useHubToast'
import { CreativeMedia } from './CreativeMedia'
import { formatFileSize } from './fileRules'
import { ProjectSelect, productNameIn } from './ProjectSelect'

/**
 * The card does not keep the editing state itself, which lets the parent hold it to one open form
 * in the whole list.
 */
interface Props {
  creative: CreativeRecord
  projects: readonly AdProjectRecord[]
  toast: Toast
  isEdited: boolean
  onEdit: (isEdited: boolean) => void
  onOpen: () => void
}

function CreativeEditor({ creative, projects, toast, onEdit }: Props) {
  // What is kept is a partial record under the creative's own key, not a copy of the creative.
  // Fields that were not typed in go on following the list.
  const [typed, setTyped, drop] = useKept<Partial<CreativeRecord>>(`creative:${creative.id}`, {})
  const { title, project_id } = { ...creative, ...typed }
  // Builds on the former value rather than on typed, so that two quick changes do not overwrite
  // one another.
  const change = (part: typeof typed) => setTyped((was) => ownChanges(creative, { ...creative, ...was, ...part }))
  // Cancelling also drops what was typed; otherwise the next opening would bring it back.
  function close() {
    drop()
    onEdit(false)
  }
  const { run, isBusy } = useToastedWrite(toast)
  // The order matters: the form is emptied and closed after the request, so if that throws, it
  // stays open with the text still in it.
  const save = () =>
    run(async () => {
      await changeCreative(creative.id, typed)
      drop(typed)
      // Here, since a creative of another product may leave the list, and its editor with it.
      onEdit(false)
    }, 'Збережено')
  return (
    <>
      <Field label="Назва">
        <input
          className="ah-input"
          maxLength={120}
          value={title}
          onChange={({ target }) => change({ title: target.value })}
        />
      </Field>
      <Field label="Товар">
        <ProjectSelect
          projects={projects}
          none="без товару"
          value={String(project_id ?? '')}
          onChange={(project) => change({ project_id: Number(project) || null })}
        />
      </Field>
      <div className="ah-row">
        <Button kind="primary" isBusy={isBusy} onClick={save}>
          Зберегти
        </Button>
        <Button onClick={close}>Скасувати</Button>
      </div>
    </>
  )
}

/**
 * The details of a creative with its buttons. Being in a campaign outranks the archive in the
 * label: a creative that is both reads as in a campaign.
 */
function CreativeInfo({ creative, projects, toast, onEdit }: Props) {
  const { id, kind, code_str, project_id, size_bytes, in_campaign, archived } = creative
  const { run, isBusy } = useToastedWrite(toast)
  // A null project_id means no product. An id that the list does not contain gets the general word
  // from productNameIn instead.
  const product = project_id ? productNameIn(projects, project_id) : 'Без товару'
  return (
    <>
      <Figure note={dotted(product, size_bytes && formatFileSize(size_bytes))}>
        <span data-ink="accent">№{code_str}</span> {creative.title || (kind === 'video' ? 'Відео' : 'Фото')}
      </Figure>
      <Pill tone={in_campaign ? 'ok' : undefined}>{in_campaign ? 'У кампанії' : archived ? 'В архіві' : 'Готово'}</Pill>
      <div className="ah-row">
        <Button icon={Pencil} title="Змінити назву або товар" onClick={() => onEdit(true)} />
        <ButtonLink
          icon={Download}
          href={safeHref(creative.url)}
          download
          title="Завантажити файл на компʼютер чи телефон"
        >
          <span>Завантажити</span>
        </ButtonLink>
        <Button
          icon={archived ? ArchiveRestore : Archive}
          isBusy={isBusy}
          title={archived ? 'Повернути з архіву' : 'В архів — зникне з вибору в кампаніях'}
          onClick={() =>
            run(
              () => changeCreative(id, { archived: !archived }),
              `№${code_str} ${archived ? 'повернуто' : 'в архіві'}`,
            )
          }
        />
      </div>
    </>
  )
}

/**
 * The form is mounted only while isEdited is true, so its write state begins anew with each
 * opening, while the typed text comes back from what was kept.
 */
export function CreativeCard(props: Props) {
  const isVideo = props.creative.kind === 'video'
  return (
    <article className="ah-creative">
      <button
        type="button"
        title={isVideo ? 'Відкрити на весь екран' : 'Відкрити в повному розмірі'}
        onClick={props.onOpen}
      >
        <CreativeMedia creative={props.creative} />
        <span className="ah-label">{isVideo ? 'Відео' : 'Фото'}</span>
      </button>
      {props.isEdited ? <CreativeEditor {...props} /> : <CreativeInfo {...props} />}
    </article>
  )
}
