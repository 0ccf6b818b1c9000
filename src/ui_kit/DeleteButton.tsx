import { Trash2 } from 'lucide-react'
import type { ComponentProps } from 'react'

/** At the foot of a dialog, for the record that it shows. */
export const DeleteButton = (button: ComponentProps<'button'>) => (
  <button type="button" className="lg-btn ghost danger" {...button}>
    <Trash2 size={14} aria-hidden="true" />
    Видалити
  </button>
)
