/*
 * Signs a person in by password and, where the account asks for it, by a code. SignInForm sends
 * the email and password, and goOn either opens the session or moves to the '2fa' step with the
 * challenge token as its secret. CodeForm sends that secret back with the typed code to get the
 * session.
 */
import { KeyRound, Mail } from 'lucide-react'
import { useState } from 'react'
import { confirmCode, logIn } from '@/core/api/signIn'
import { selectAtOnce } from '@/core/selectAtOnce'
import { AuthForm, AuthOrDivider, Field, GoogleSignInButton, PasswordField, TextButton } from './AuthParts'
import { type FormProps, goOn } from './form'

/**
 * Shared with the recovery and signup forms; they all read and write the same draft.email, so the
 * address has one place to live.
 */
export function EmailField({ draft, onChange }: Pick<FormProps, 'draft' | 'onChange'>) {
  return (
    <Field
      icon={Mail}
      label="Email"
      type="email"
      name="email"
      autoComplete="email"
      inputMode="email"
      placeholder="olena@example.com"
      required
      value={draft.email}
      onChange={(event) => onChange({ email: event.target.value })}
    />
  )
}

/**
 * The links and the Google button go into `more`, below the submit button. None of them submits
 * the form, so they work with empty fields.
 */
export function SignInForm(props: FormProps) {
  const { draft, onChange, attempt, isShown, onShow, onMode } = props
  const handleSubmit = () =>
    attempt.run(async () => {
      // A rejected login is caught by attempt.run, which shows its text above the button.
      const answer = await logIn(draft.email, draft.password)
      return () => goOn(answer, props)
    })
  return (
    <AuthForm
      attempt={attempt}
      onSubmit={handleSubmit}
      submit="Увійти"
      hasArrow
      more={
        <>
          <TextButton onClick={() => onMode('forgot')}>Забув пароль?</TextButton>
          <AuthOrDivider />
          <GoogleSignInButton disabled={attempt.isBusy} />
          <p className="auth-other">
            Немає акаунту? <TextButton onClick={() => onMode('signup')}>Створити</TextButton>
          </p>
        </>
      }
    >
      <EmailField draft={draft} onChange={onChange} />
      <PasswordField
        name="password"
        placeholder="Пароль"
        autoComplete="current-password"
        value={draft.password}
        onChange={(password) => onChange({ password })}
        isShown={isShown}
        onShow={onShow}
      />
    </AuthForm>
  )
}

/**
 * Switching to spare codes changes the field's key, so React mounts a new input: that is what
 * makes autoFocus take effect. The typed code survives, as it lives in the draft. Input keeps
 * digits, Latin letters, spaces and hyphens, so '123_456' becomes '123456'. The limit of 8 fits a
 * spare code, and '123 456' with its space takes 7.
 */
export function CodeForm({ draft, onChange, attempt, secret, onMode, onSession }: FormProps) {
  // A spare code has letters, which a touch screen's keyboard for numbers lacks.
  const [isSpare, setSpare] = useState(false)
  const handleSubmit = () =>
    attempt.run(async () => {
      // `secret` ties the code to the password step that came before; the code alone does not say
      // whose login it confirms.
      const session = await confirmCode(secret, draft.code)
      return () => onSession(session)
    })
  return (
    <AuthForm
      attempt={attempt}
      onSubmit={handleSubmit}
      submit="Підтвердити"
      more={<TextButton onClick={() => onMode('login')}>← Назад</TextButton>}
    >
      <div className="auth-code">
        <Field
          key={String(isSpare)}
          ref={attempt.error ? selectAtOnce : undefined}
          autoFocus={isSpare}
          icon={KeyRound}
          label="Код підтвердження"
          name="code"
          autoComplete="one-time-code"
          inputMode={isSpare ? 'text' : 'numeric'}
          placeholder="123 456"
          maxLength={8}
          required
          value={draft.code}
          onChange={(event) => onChange({ code: event.target.value.replace(/[^\dA-Za-z\s-]/g, '') })}
        />
        <p className="auth-hint">
          Або встав один з <TextButton onClick={() => setSpare(true)}>резервних кодів</TextButton> (8 символів)
        </p>
      </div>
    </AuthForm>
  )
}
