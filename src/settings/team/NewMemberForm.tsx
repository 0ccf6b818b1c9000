/*
 * Adds a team member through a form that folds into a button. Folding only changes what is
 * rendered: the component stays mounted, so its state outlives the closed form. The typed member
 * lives in `useKeptText`, with `aside` as the value underneath it, and that pair lets a cancelled
 * draft return without counting as unsaved. Creating checks the fields, sends them through
 * `write`, empties the form and closes it only on success.
 */
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { neverCarried } from '@/core/kept'
import { useKeptText } from '@/core/useKeptText'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import { CancelButton, LineInput, SectionForm } from '../sectionParts'
import { MemberRightsEditor } from './MemberRightsEditor'
import { formToPermissions, type NamedShop, permissionsToForm } from './memberRights'
import { addMember, rereadTeam } from './teamData'

/**
 * The starting form is not bare: it already holds the rights of the "manager" preset.
 */
const NOBODY = { email: '', password: '', name: '', rights: permissionsToForm(undefined, 'manager') }
/**
 * Looks at the three text fields only. Choosing other rights without typing anything does not make
 * the form begun.
 */
const isBegun = ({ email, password, name }: typeof NOBODY) => `${email}${password}${name}` !== ''

interface Props {
  shops: readonly NamedShop[]
  isOpen: boolean
  onToggle: (isOpen: boolean) => void
}
/** Closed it is a button, and keeps what was typed for the next opening. */
export function NewMemberForm({ shops, isOpen, onToggle }: Props) {
  /** What "Скасувати" has left in the fields: no way out asks about it. */
  const [aside, setAside] = useState(NOBODY)
  // `aside` is the value to fall back on, and `isBegun` tells whether a draft is worth keeping.
  // The key passes through `neverCarried`, as the draft includes a password.
  const [member, setMember, dropMember] = useKeptText(neverCarried('new-member'), aside, isBegun)
  const { write, isBusy, error, setError } = useWrite({ otherwise: 'Помилка', reread: rereadTeam })

  function close() {
    // Clears the error so that the next opening does not start with an old message.
    setError(null)
    onToggle(false)
  }
  function handleCancel() {
    // The draft is set aside as it is dropped, so the fields show the same text on reopening.
    // Dropping it alone would bring back the earlier `aside`.
    setAside(member)
    dropMember()
    close()
  }
  async function handleCreate() {
    const { password, name, rights } = member
    const email = member.email.trim()
    // The email is checked after trimming, so spaces alone are refused. The password is taken
    // exactly as typed: 5 characters are refused, 6 pass. No request is sent when this fails.
    if (!email || password.length < 6) return setError('Email і пароль (≥6 символів)')
    // Emptying the form is part of the written work and comes after the answer. If `addMember`
    // rejects, neither line below it runs and the draft remains for another try.
    const add = async () => {
      await addMember({ email, password, full_name: name.trim(), permissions: formToPermissions(rights) })
      dropMember(member)
      // Resets the fallback as well; otherwise a draft cancelled earlier would reappear in the
      // form for the next member.
      setAside(NOBODY)
    }
    if (await write(add)) close()
  }

  // Returns only after all the hooks have run, which React needs to keep their order the same
  // whether open or closed.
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
      // Enter after the password would give the preset rights before anybody has chosen.
      onKeyDown={enterGoesOn}
    >
      <div className="settings-wrap">
        <LineInput
          label="Логін (email)"
          inputMode="email"
          autoFocus
          value={member.email}
          onChange={(email) => setMember({ ...member, email })}
        />
        <LineInput
          label="Пароль (≥6 символів)"
          type="password"
          autoComplete="new-password"
          value={member.password}
          onChange={(password) => setMember({ ...member, password })}
        />
        <LineInput
          label="Ім'я (необов'язково)"
          value={member.name}
          onChange={(name) => setMember({ ...member, name })}
        />
      </div>
      <MemberRightsEditor
        value={member.rights}
        onChange={(next) => setMember((now) => ({ ...now, rights: next(now.rights) }))}
        shops={shops}
      />
      <ErrorNote error={error} />
      <div className="settings-wrap">
        <Button type="submit" size="lg" kind="primary" isBusy={isBusy} busyLabel="Створюю…">
          Створити
        </Button>
        <CancelButton onClick={handleCancel} />
      </div>
    </SectionForm>
  )
}
