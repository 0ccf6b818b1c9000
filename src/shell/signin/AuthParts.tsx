/*
 * Supplies the building blocks that the sign-in, signup and recovery forms are put together from.
 * What is typed lives with the caller: fields get a value and report changes upwards. AuthForm
 * ties a form to its attempt, showing the error and the busy state and holding back a second
 * submit while a request runs.
 */
import { ArrowRight, CircleAlert, Eye, EyeOff, LoaderCircle, Lock, type LucideIcon, MailCheck } from 'lucide-react'
import type { ComponentPropsWithRef, FormEvent, ReactNode } from 'react'
import { Button } from '@/ui_kit/Button'
import { PasswordInput } from '@/ui_kit/PasswordInput'
import type { FormProps, Mode } from './form'

/**
 * AuthForm mounts this box when there is an error text, and the alert role has screen readers
 * announce it as it appears.
 */
function AuthErrorBox({ text }: { text: string }) {
  return (
    <p className="auth-error" role="alert">
      <CircleAlert size={16} aria-hidden />
      {text}
    </p>
  )
}

export const AuthOrDivider = () => <div className="auth-or">або</div>

function GoogleLogo({ size = 16 }: { size?: number }) {
  return (
    <svg width={size} height={size} viewBox="0 0 48 48" aria-hidden="true">
      <path
        fill="#4285f4"
        d="M46.1 24.5c0-1.6-.1-3.2-.4-4.7H24v9h12.4a10.6 10.6 0 0 1-4.6 7v5.8h7.4c4.4-4 6.9-10 6.9-17.1z"
      />
      <path
        fill="#34a853"
        d="M24 47c6.2 0 11.4-2 15.2-5.5L31.8 35.8c-2 1.4-4.7 2.2-7.8 2.2-6 0-11.1-4-12.9-9.5H3.5v6A23 23 0 0 0 24 47z"
      />
      <path fill="#fbbc05" d="M11.1 28.5a13.8 13.8 0 0 1 0-8.9v-6H3.5a23 23 0 0 0 0 20.7z" />
      <path
        fill="#ea4335"
        d="M24 10.1c3.4 0 6.4 1.2 8.8 3.4l6.6-6.6A23 23 0 0 0 3.5 13.7l7.6 5.9C12.9 14.1 18 10.1 24 10.1z"
      />
    </svg>
  )
}

/**
 * Leaves the page by a full navigation, because the server answers with a redirect that the
 * browser itself has to follow. It does not go through `attempt`, so the forms disable it while
 * their own request is under way.
 */
export function GoogleSignInButton({ disabled }: { disabled: boolean }) {
  return (
    <Button
      size="lg"
      className="auth-google"
      disabled={disabled}
      onClick={() => location.assign('/api/auth/google/redirect')}
    >
      <GoogleLogo size={18} />
      Продовжити з Google
    </Button>
  )
}

interface FieldProps extends ComponentPropsWithRef<'input'> {
  icon: LucideIcon
  /** The field's name for those who do not see its picture. */
  label: string
}
/**
 * The remaining props are spread last, so a caller may override the class or the label. A `ref`
 * travels among them to the input, as CodeForm needs.
 */
export function Field({ icon: Icon, label, ...input }: FieldProps) {
  return (
    <div className="auth-field">
      <Icon size={16} aria-hidden />
      <input className="lg-input" aria-label={label} {...input} />
    </div>
  )
}

/**
 * `onChange` gives the bare text, not the event, so a form can put it straight into its draft.
 */
interface PasswordProps extends Pick<FormProps, 'isShown' | 'onShow'> {
  value: string
  onChange: (value: string) => void
  name: string
  placeholder: string
  autoComplete: 'current-password' | 'new-password'
  minLength?: number
}
/**
 * `onChange` is taken out of the rest because its shape differs from the input's own handler. The
 * placeholder doubles as the name for screen readers. Whether the text is readable is decided by
 * the caller, so two fields given the same `isShown` turn together.
 */
export function PasswordField({ isShown, onShow, onChange, ...input }: PasswordProps) {
  // Names what the next press will do, not the present state.
  const title = isShown ? 'Сховати пароль' : 'Показати пароль'
  return (
    <div className="auth-field">
      <Lock size={16} aria-hidden />
      <PasswordInput
        className="lg-input"
        required
        visible={isShown}
        aria-label={input.placeholder}
        {...input}
        onChange={(event) => onChange(event.target.value)}
      />
      <button type="button" title={title} aria-label={title} aria-pressed={isShown} onClick={() => onShow(!isShown)}>
        {isShown ? <EyeOff size={17} aria-hidden /> : <Eye size={17} aria-hidden />}
      </button>
    </div>
  )
}

interface AuthFormProps extends Pick<FormProps, 'attempt'> {
  onSubmit: () => void
  /**
   * Also the button's aria-label, so the button keeps its name while the spinner stands in for the
   * text.
   */
  submit: string
  hasArrow?: boolean
  children: ReactNode
  /** What stands under the button. */
  more?: ReactNode
}
/** Fields, the error right above the button, the button, and other ways to go. */
export function AuthForm({ attempt, onSubmit, submit, hasArrow = false, children, more }: AuthFormProps) {
  // The browser checks `required` and the email type before it sends this event, so a form that
  // fails them does not get here.
  function handleSubmit(event: FormEvent) {
    // Without this the browser would send the form itself and reload the page.
    event.preventDefault()
    // A second submit would begin a new turn in useAttempt, and the answer to the first request
    // would then be dropped although the server had acted on it.
    if (!attempt.isBusy) onSubmit()
  }
  return (
    <form className="auth-form" onSubmit={handleSubmit}>
      {children}
      {attempt.error && <AuthErrorBox text={attempt.error} />}
      <Button
        type="submit"
        size="lg"
        kind="primary"
        className="auth-submit"
        isBusy={attempt.isBusy}
        busyLabel={<LoaderCircle className="kx-spin" size={18} aria-hidden />}
        aria-label={submit}
      >
        {
          <>
            {submit}
            {hasArrow && <ArrowRight size={16} aria-hidden />}
          </>
        }
      </Button>
      {more}
    </form>
  )
}

/**
 * The explicit type matters: inside a form a button without one submits it.
 */
export function TextButton({ children, onClick }: { children: ReactNode; onClick: () => void }) {
  return (
    <button type="button" className="auth-link" onClick={onClick}>
      {children}
    </button>
  )
}

/** A letter is on its way. */
export function SentNotice({ children, onMode }: { children: ReactNode; onMode: (mode: Mode) => void }) {
  return (
    <div className="auth-form">
      <p className="auth-sent" role="status">
        <MailCheck size={18} aria-hidden />
        <span>{children}</span>
      </p>
      <Button size="lg" className="auth-submit" onClick={() => onMode('login')}>
        Повернутись до входу
      </Button>
    </div>
  )
}
