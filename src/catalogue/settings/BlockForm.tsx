import type { ReactNode } from 'react'

/** How long "Збережено" stays. */
export const SAVED_MS = 1500

interface Props {
  title: string
  hint?: ReactNode
  /** How the last attempt ended. */
  error?: string | null
  success?: string | false | null
  onSubmit: () => unknown
  children: ReactNode
}

/** One setting of the panel, saved by itself. */
export const BlockForm = ({ title, hint, error, success, onSubmit, children }: Props) => (
  <form
    className="sfs-form"
    aria-label={title}
    noValidate
    onSubmit={(event) => {
      event.preventDefault()
      onSubmit()
    }}
  >
    <h2>{title}</h2>
    {hint && <p className="kx-hint">{hint}</p>}
    {children}
    <Outcome error={error} success={success} />
  </form>
)

export function Outcome({ error, success }: Pick<Props, 'error' | 'success'>) {
  if (!error && !success) return null
  return (
    <p className="sfs-outcome" role={error ? 'alert' : 'status'}>
      {error || success}
    </p>
  )
}
