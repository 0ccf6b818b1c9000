/*
 * Asks for the current password and twice for the new one, checks the new one here and then sends
 * it through `useWrite`. Failed checks use that hook's `setError`, so they appear in the same line
 * as its own errors. After success a notice takes the place of the form.
 */
import { type FormEvent, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { PASSWORD_CHANGED_HINT } from '@/settings/meData'
import { BottomSheet } from '../BottomSheet'
import { ErrorLine, PrimaryButton } from '../controls'
import { haptic } from '../native'
import { changePassword } from '../session/phoneSession'

const SHORTEST = 8
/**
 * The first item of a row is the key into `typed`, so it must match a field of that state; the
 * last one tells password managers which password belongs there.
 */
const FIELDS = [
  ['current', 'Поточний пароль (якщо є)', 'current-password'],
  ['next', 'Новий пароль (мін. 8)', 'new-password'],
  ['repeated', 'Повтори новий пароль', 'new-password'],
] as const

export function ChangePasswordSheet({ onClose }: { onClose: () => void }) {
  const [typed, setTyped] = useState({ current: '', next: '', repeated: '' })
  const [isDone, setDone] = useState(false)
  const { write, isBusy, error, setError } = useWrite()

  async function handleSubmit(event: FormEvent) {
    event.preventDefault()
    // Seven characters stop here, eight go on. The current password is not checked, since its
    // label allows for an account that has none.
    if (typed.next.length < SHORTEST) return setError('Мінімум 8 символів')
    if (typed.next !== typed.repeated) return setError('Паролі не співпадають')
    // Without a truthy result the form stays, with what was typed still in it.
    if (!(await write(() => changePassword(typed.current, typed.next)))) return
    haptic()
    setDone(true)
  }

  return (
    <BottomSheet title="Змінити пароль" onClose={onClose} isBusy={isBusy}>
      {isDone ? (
        <p className="ph-notice" data-tone="green" role="status">
          Пароль змінено ✓
          <br />
          {PASSWORD_CHANGED_HINT}
        </p>
      ) : (
        <form className="ph-stack ph-prose" onSubmit={handleSubmit}>
          {FIELDS.map(([name, label, autoComplete]) => (
            <input
              key={name}
              type="password"
              className="ph-input"
              placeholder={label}
              aria-label={label}
              autoComplete={autoComplete}
              value={typed[name]}
              onChange={(event) => setTyped({ ...typed, [name]: event.target.value })}
            />
          ))}
          <ErrorLine>{error}</ErrorLine>
          <PrimaryButton type="submit" disabled={!typed.next || !typed.repeated} isBusy={isBusy} busyLabel="Зберігаю…">
            Зберегти пароль
          </PrimaryButton>
        </form>
      )}
    </BottomSheet>
  )
}
