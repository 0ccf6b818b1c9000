import type { ReactNode } from 'react'

interface Props {
  className?: string
  /** Why it could not be read. */
  children: ReactNode
  onRetry: () => unknown
}
/** Stands where something should be that could not be read. */
export const ReadProblem = ({ className, children, onRetry }: Props) => (
  <p className={className} role="alert">
    {children}{' '}
    <button type="button" className="kx-op-link" onClick={() => onRetry()}>
      Спробувати ще раз
    </button>
  </p>
)
