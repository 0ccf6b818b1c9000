import { Pencil, Trash2, User } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { useKept } from '@/core/unsaved'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IconButton } from '@/ui_kit/IconButton'
import type { TeamMemberRecord } from '../records'
import { CancelButton, LineInput, SectionForm } from '../sectionParts'
import { MemberRightsEditor } from './MemberRightsEditor'
import { formToPermissions, memberSummary, type NamedShop, permissionsToForm } from './memberRights'
import { deleteMember, saveMember } from './teamData'

interface EditorProps {
  member: TeamMemberRecord
  shops: readonly NamedShop[]
  onClose: () => void
}

export function MemberCard({ isEdited, onEdit, ...editor }: EditorProps & { isEdited: boolean; onEdit: () => void }) {
  const { member, shops, onClose } = editor
  const { write, isBusy } = useWrite()
  const name = member.full_name || member.email
  function handleDelete() {
    if (confirm('Видалити адміністратора?')) void write(() => deleteMember(member.id))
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
      {isEdited && <MemberEditor {...editor} />}
    </article>
  )
}

function MemberEditor({ member, shops, onClose }: EditorProps) {
  const [draft, setDraft, dropDraft] = useKept(`member:${member.id}`, {
    rights: permissionsToForm(member.permissions),
    password: '',
  })
  const { rights, password } = draft
  const { write, isBusy, error } = useWrite({ otherwise: 'Не вдалося зберегти' })
  function close() {
    dropDraft()
    onClose()
  }
  async function handleSave() {
    if (await write(() => saveMember(member.id, formToPermissions(rights), password))) close()
  }
  return (
    <SectionForm data-kept onSubmit={handleSave}>
      <MemberRightsEditor
        value={rights}
        onChange={(change) => setDraft((now) => ({ ...now, rights: change(now.rights) }))}
        shops={shops}
      />
      <LineInput
        label="Новий пароль (лиши пустим — не зміниться)"
        type="password"
        autoComplete="new-password"
        value={password}
        onChange={(password) => setDraft({ ...draft, password })}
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
