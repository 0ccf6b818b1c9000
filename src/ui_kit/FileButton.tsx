import { type ComponentProps, useRef } from 'react'
import { buttonClass } from './Button'

export interface FileChoice {
  accept?: string
  onFile?: (file: File) => void
  /** In place of `onFile`: several may be chosen at once. */
  onFiles?: (files: File[]) => void
}

/** The browser's file chooser: put `input` on the page and call `open`. The same file can be chosen again. */
export function useFileChooser({ accept, onFile, onFiles }: FileChoice) {
  const field = useRef<HTMLInputElement>(null)
  const input = (
    <input
      ref={field}
      type="file"
      hidden
      accept={accept}
      multiple={Boolean(onFiles)}
      onChange={({ target }) => {
        const files = [...(target.files ?? [])]
        target.value = ''
        if (!files[0]) return
        onFile?.(files[0])
        onFiles?.(files)
      }}
    />
  )
  return { input, open: () => field.current?.click() }
}

/** A button that asks for a file. */
export function FileButton({ accept, onFile, onFiles, ...button }: FileChoice & ComponentProps<'button'>) {
  const { input, open } = useFileChooser({ accept, onFile, onFiles })
  return (
    <>
      <button type="button" className={buttonClass({ size: 'lg' })} {...button} onClick={open} />
      {input}
    </>
  )
}
