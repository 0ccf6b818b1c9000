import { Plus } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { useKept } from '@/core/unsaved'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { CancelButton, LineInput, SectionForm } from '../sectionParts'
import { MemberRightsEditor } from './MemberRightsEditor'
import { formToPermissions, type NamedShop, permissionsToForm } from './memberRights'
import { addMember } from './teamData'

const NO_LOGIN = { email: '', password: '', name: '' }
const USUAL_RIGHTS = permissionsToForm(undefined, 'manager')

interface Props {
  shops: readonly NamedShop[]
  isOpen: boolean
  onToggle: (isOpen: boolean) => void
}
/** Closed it is a button, and keeps what was typed for the next opening. */
export function NewMemberForm({ shops, isOpen, onToggle }: Props) {
  const [login, setLogin, dropLogin] = useKept('new-member', NO_LOGIN)
  const [rights, setRights] = useState(USUAL_RIGHTS)
  const { write, isBusy, error, setError } = useWrite({ otherwise: 'Помилка' })

  function close() {
    setError(null)
    onToggle(false)
  }
  async function handleCreate() {
    const email = login.email.trim()
    if (!email || login.password.length < 6) return setError('Email і пароль (≥6 символів)')
    const member = {
      email,
      password: login.password,
      full_name: login.name.trim(),
      permissions: formToPermissions(rights),
    }
    const add = async () => {
      await addMember(member)
      dropLogin(login)
    }
    if (!(await write(add))) return
    setRights(USUAL_RIGHTS)
    close()
  }

  if (!isOpen)
    return (
      <div className="settings-wrap">
        <Button icon={Plus} size="lg" kind="primary" onClick={() => onToggle(true)}>
          Додати адміністратора
        </Button>
      </div>
    )
  return (
    <SectionForm
      className="settings-stack settings-box"
      aria-label="Новий адміністратор"
      data-kept
      onSubmit={handleCreate}
    >
      <div className="settings-wrap">
        <LineInput
          label="Логін (email)"
          inputMode="email"
          autoFocus
          value={login.email}
          onChange={(email) => setLogin({ ...login, email })}
        />
        <LineInput
          label="Пароль (≥6 символів)"
          type="password"
          autoComplete="new-password"
          value={login.password}
          onChange={(password) => setLogin({ ...login, password })}
        />
        <LineInput label="Ім'я (необов'язково)" value={login.name} onChange={(name) => setLogin({ ...login, name })} />
      </div>
      <MemberRightsEditor value={rights} onChange={setRights} shops={shops} />
      <ErrorNote error={error} />
      <div className="settings-wrap">
        <Button type="submit" size="lg" kind="primary" isBusy={isBusy} busyLabel="Створюю…">
          Створити
        </Button>
        <CancelButton onClick={close} />
      </div>
    </SectionForm>
  )
}
