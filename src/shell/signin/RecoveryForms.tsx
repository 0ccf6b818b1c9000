/*
 * Covers both ends of a forgotten password: asking for the letter, and setting a new password with
 * the secret that came along. Requests go through attempt.run, which takes the next move as a
 * returned function and calls it if the person is still waiting. A new password signs the person
 * in by way of goOn, which may ask for a second factor first.
 */
import { askForNewPassword } from '@/core/api/signIn'
import { AuthForm, PasswordField, SentNotice, TextButton } from './AuthParts'
import { type FormProps, goOn } from './form'
import { EmailField } from './SignInForms'
import { setNewPassword } from './signInData'
import { SHORTEST_PASSWORD } from './signUpRules'

export function ForgotForm({ draft, onChange, attempt, onMode, onStep }: FormProps) {
  const handleSubmit = () =>
    attempt.run(async () => {
      await askForNewPassword(draft.email)
      // Returned, not called, so that someone who has gone back to the login meanwhile is not
      // pulled onto this step.
      return () => onStep('forgot-sent')
    })
  return (
    <AuthForm
      attempt={attempt}
      onSubmit={handleSubmit}
      submit="Надіслати лист"
      more={<TextButton onClick={() => onMode('login')}>← До входу</TextButton>}
    >
      <EmailField draft={draft} onChange={onChange} />
    </AuthForm>
  )
}

export function ForgotSent({ draft, onMode }: FormProps) {
  return (
    <SentNotice onMode={onMode}>
      Перевір <b>{draft.email}</b> — посилання для скидання діє 1 годину.
    </SentNotice>
  )
}

export function NewPasswordForm(props: FormProps) {
  const { draft, onChange, attempt, isShown, onShow, secret } = props
  const { password, repeated } = draft
  // Both checks end before any request. A mismatch is reported first, so 'abc' against 'abd' shows
  // that message and not the one about length.
  function handleSubmit() {
    if (password !== repeated) return attempt.fail('Паролі не співпадають')
    if (password.length < SHORTEST_PASSWORD) return attempt.fail('Мінімум 8 символів')
    return attempt.run(async () => {
      const answer = await setNewPassword(secret, password)
      return () => goOn(answer, props)
    })
  }
  // `as const` keeps 'new-password' a literal; widened to string it would not fit PasswordField.
  const shared = { autoComplete: 'new-password', isShown, onShow } as const
  return (
    <AuthForm attempt={attempt} onSubmit={handleSubmit} submit="Зберегти і увійти">
      <PasswordField
        {...shared}
        name="new-password"
        placeholder="Новий пароль (мін. 8)"
        minLength={SHORTEST_PASSWORD}
        value={password}
        onChange={(value) => onChange({ password: value })}
      />
      <PasswordField
        {...shared}
        name="repeated-password"
        placeholder="Повтори пароль"
        value={repeated}
        onChange={(value) => onChange({ repeated: value })}
      />
    </AuthForm>
  )
}
