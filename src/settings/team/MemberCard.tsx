/*
 * Shows one team member as a row that unfolds into an editor of rights and password. The parent
 * decides through `isEdited` which card is open, so the editor exists only while its card is
 * unfolded, and a folded card shows a hint if changes are waiting under the member's key. Deleting
 * goes through the card's own `useWrite`, while editing goes through `useRecordForm`, which tracks
 * changes, sends them and reports errors.
 */
import { Pencil, Trash2, User } from 'lucide-react'
import { useTelegramStatus } from '@/automations/notifyData'
import { useWrite } from '@/core/api/useWrite'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IconButton } from '@/ui_kit/IconButton'
import { useRecordForm } from '@/ui_kit/useRecordForm'
import type { TeamMemberRecord } from '../records'
import { CancelButton, LineInput, SectionForm, UnsavedHint } from '../sectionParts'
import { MemberRightsEditor } from './MemberRightsEditor'
import { formToPermissions, memberSummary, type NamedShop, roleLabel, settledRights, shopLabel } from './memberRights'
import { deleteMember, memberForm, memberIn, memberKey, saveMember } from './teamData'

interface EditorProps {
  member: TeamMemberRecord
  shops: readonly NamedShop[]
  onClose: () => void
}

/** He may read one that joined by the owner's own link. */
const CHATS_LEFT =
  'Його чати в Telegram відключаться. Інші далі отримують сповіщення: чиї вони, видно в «Налаштування» → «Сповіщення».'

export function MemberCard({ isEdited, onEdit, ...editor }: EditorProps & { isEdited: boolean; onEdit: () => void }) {
  const { member, shops, onClose } = editor
  const { write, isBusy } = useWrite()
  // `||` rather than `??`, because a member without a name may carry an empty string, and the
  // email then takes its place.
  const name = member.full_name || member.email
  // Chats that belong to somebody other than this member. Until the status has loaded the list is
  // empty, and the question below then leaves out the note about chats.
  const others = useTelegramStatus().data?.connected.filter(({ user }) => user !== member.id) ?? []
  const chatsLeft = others.length > 0 ? [CHATS_LEFT] : []
  function handleDelete() {
    // The question has one line each for the question, the name and, if it applies, the chats.
    // Nothing is sent unless the user agrees.
    if (confirm(['Видалити адміністратора?', name, ...chatsLeft].join('\n'))) void write(() => deleteMember(member.id))
  }
  return (
    <article className="settings-box" aria-label={name}>
      <div className="settings-item">
        <span className="settings-tile">
          <User size={18} />
        </span>
        <div>
          <b>{name}</b>
          <p className="settings-quiet">{memberSummary(member, shops)}</p>
        </div>
        <IconButton icon={Pencil} title="Редагувати" onClick={isEdited ? onClose : onEdit} />
        <IconButton icon={Trash2} title="Видалити" isDanger disabled={isBusy} onClick={handleDelete} />
      </div>
      {isEdited ? <MemberEditor {...editor} /> : <UnsavedHint name={memberKey(member.id)} />}
    </article>
  )
}

function MemberEditor({ member, shops, onClose }: EditorProps) {
  // The record is looked up by `memberIn` and turned into form fields by `memberForm`. An empty
  // shop list stands for all shops, which is why `shops` is named in `emptyIsAll` as well as in
  // `lists`.
  const { form, change, save, giveUp, isBusy, error } = useRecordForm(memberIn(member.id), memberForm(member), {
    // The password is taken out of both arguments: it travels separately from the rights, and it
    // must not reach `settledRights` as if it were one of them. That function gets the full rights
    // together with the changed ones before they become permissions.
    send: ({ password, ...rights }, { password: _, ...changes }) =>
      saveMember(member.id, formToPermissions(settledRights(rights, changes)), password),
    hasSecret: true,
    lists: ['secs', 'actions', 'hidden', 'shops'],
    emptyIsAll: ['shops'],
    names: { role: 'Роль', bank: 'Бачить надходження на рахунок', shops: 'ФОПи' },
    // Words for a field's value. Shops [] join to an empty string and so read "усі ФОПи"; other
    // fields return undefined and get no wording from here.
    textOf(field, value) {
      if (field === 'shops') return (value as number[]).map((id) => shopLabel(shops, id)).join(', ') || 'усі ФОПи'
      return field === 'role' ? roleLabel(value) : undefined
    },
    otherwise: 'Не вдалося зберегти',
  })
  // Only the cancel button gives the changes up. The pencil on an open card calls `onClose`
  // directly, without this step.
  function close() {
    giveUp()
    onClose()
  }
  async function handleSave() {
    // A failed save leaves the editor open, with the typed values and the error in view.
    if (await save()) onClose()
  }
  return (
    <SectionForm data-kept onSubmit={handleSave}>
      <MemberRightsEditor value={form} onChange={(next) => change(next(form))} shops={shops} />
      <LineInput
        label="Новий пароль (лиши пустим — не зміниться)"
        type="password"
        autoComplete="new-password"
        value={form.password}
        onChange={(typed) => change({ password: typed })}
      />
      <ErrorNote error={error} />
      <div className="settings-wrap">
        <Button type="submit" size="lg" kind="primary" isBusy={isBusy} busyLabel="Зберігаю…">
          Зберегти
        </Button>
        <CancelButton onClick={close} />
      </div>
    </SectionForm>
  )
}
