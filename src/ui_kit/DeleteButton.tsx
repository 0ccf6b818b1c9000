import { Trash2 } from 'lucide-react'
import { Button, type ButtonProps } from './Button'

/** At the foot of a dialog, for the record that it shows. */
export const DeleteButton = (button: ButtonProps) => (
  <Button icon={Trash2} size="lg" kind="ghost danger" {...button}>
    Видалити
  </Button>
)
