import { Upload } from 'lucide-react'
import { type ComponentProps, type DragEvent, type ReactNode, useRef, useState } from 'react'
import './DropZone.css'

interface Choice {
  accept?: string
  onFile: (file: File) => void
}

/** The browser's file chooser: put `input` on the page and call `open`. The same file can be chosen again. */
export function useFileChooser({ accept, onFile }: Choice) {
  const field = useRef<HTMLInputElement>(null)
  const input = (
    <input
      ref={field}
      type="file"
      hidden
      accept={accept}
      onChange={({ target }) => {
        const file = target.files?.[0]
        target.value = ''
        if (file) onFile(file)
      }}
    />
  )
  return { input, open: () => field.current?.click() }
}

/** A button that asks for a file. */
export function FileButton({ accept, onFile, ...button }: Choice & ComponentProps<'button'>) {
  const { input, open } = useFileChooser({ accept, onFile })
  return (
    <>
      <button type="button" className="lg-btn" {...button} onClick={open} />
      {input}
    </>
  )
}

interface Props extends Choice {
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
