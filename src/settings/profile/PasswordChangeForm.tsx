/*
 * Changes the password from inside the profile page. A submit checks the new password's length,
 * sends both passwords, and on success empties the fields and shows what else the user should look
 * at.
 */
import { useState } from 'react'
import { ONLY_ONCE, useWrite } from '@/core/api/useWrite'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { PASSWORD_CHANGED_HINT } from '../meData'
import { LineInput, SectionForm } from '../sectionParts'
import { changePassword } from './profileData'

export function PasswordChangeForm() {
  const [current, setCurrent] = useState('')
  const [next, setNext] = useState('')
  const [isChanged, setChanged] = useState(false)
  const { write, isBusy, error, setError } = useWrite({ ...ONLY_ONCE, otherwise: 'Помилка' })

  async function handleSubmit() {
    // Otherwise the success note of an earlier change would stand beside the error of this one.
    setChanged(false)
    // Five characters stop here without a request, six go on. The current password is not checked,
    // as an account without one has nothing to type.
    if (next.length < 6) return setError('Новий пароль ≥6 символів')
    // After a failure both fields keep their text, so the user can correct it and try again.
    if (!(await write(() => changePassword(current, next)))) return
    setChanged(true)
    setCurrent('')
    setNext('')
  }

  return (
    <SectionForm className="settings-stack settings-box profile-password" onSubmit={handleSubmit}>
      <h3>Зміна пароля</h3>
      <div className="settings-wrap">
        <LineInput
          label="Поточний пароль"
          type="password"
          autoComplete="current-password"
          value={current}
          onChange={setCurrent}
        />
        <LineInput label="Новий пароль" type="password" autoComplete="new-password" value={next} onChange={setNext} />
        <Button type="submit" size="lg" kind="primary" isBusy={isBusy} busyLabel="Зберігаю…" disabled={!next}>
          Змінити пароль
        </Button>
      </div>
      <ErrorNote error={error} />
      {isChanged && (
        <Note tone="positive">
          Пароль змінено
          <br />
          {PASSWORD_CHANGED_HINT}
        </Note>
      )}
    </SectionForm>
  )
}
