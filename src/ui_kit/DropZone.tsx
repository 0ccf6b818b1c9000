import { Upload } from 'lucide-react'
import { type DragEvent, type ReactNode, useState } from 'react'
import { FileButton } from './FileButton'
import './DropZone.css'

interface Props {
  accept?: string
  onFile: (file: File) => void
  title: ReactNode
  hint?: ReactNode
  disabled?: boolean
}
/** Takes a file by a press or a drop. `accept` only guides the chooser: a dropped file may be of any kind. */
export function DropZone({ title, hint, onFile, ...rest }: Props) {
  const [isOver, setOver] = useState(false)
  function handleDrag(event: DragEvent, isStillOver: boolean) {
    event.preventDefault() // else the browser opens the file in place of the page
    setOver(isStillOver)
  }
  return (
    <FileButton
      {...rest}
      className="kx-drop"
      data-over={isOver || undefined}
      onFile={onFile}
      onDragOver={(event) => handleDrag(event, true)}
      onDragLeave={(event) => handleDrag(event, false)}
      onDrop={(event) => {
        handleDrag(event, false)
        const [file] = event.dataTransfer.files
        if (file) onFile(file)
      }}
    >
      <Upload size={22} strokeWidth={1.7} aria-hidden="true" />
      <b>{title}</b>
      {hint && <small>{hint}</small>}
    </FileButton>
  )
}
