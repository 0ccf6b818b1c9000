import { useState } from 'react'
import { Button, type ButtonProps } from './Button'

interface Retry {
  onRetry: () => unknown
}
/** While it is read again the failure still stands there: a second press would drop the answer that is on its way. */
export function useRetry({ onRetry }: Retry, label = 'Спробувати ще раз') {
  const [isBusy, setBusy] = useState(false)
  async function retry() {
    setBusy(true)
    try {
      await onRetry()
    } finally {
      setBusy(false)
    }
  }
  return { disabled: isBusy, onClick: retry, children: isBusy ? 'Завантаження…' : label }
}
export const RetryButton = ({ onRetry, ...look }: Retry & Pick<ButtonProps, 'size' | 'icon'>) => (
  <Button {...look} {...useRetry({ onRetry })} />
)
