import { Share, X } from 'lucide-react'
import { useEffect, useState } from 'react'
import { FullScreen } from './FullScreen'
import { Caption, IconButton, SmallButton, tap } from './pieces'

export interface LabelPdf {
  blob: Blob
  title: string
}

interface Props extends LabelPdf {
  /** What the share sheet calls it. */
  sharedAs?: string
  onClose: () => void
}

/** Printing is done from the system's share sheet. */
export function LabelPdfViewer({ blob, title, sharedAs = title, onClose }: Props) {
  const [address, setAddress] = useState<string>()
  useEffect(() => {
    // Whatever the server calls it, a frame under our own origin must show nothing but a PDF.
    const made = URL.createObjectURL(new Blob([blob], { type: 'application/pdf' }))
    setAddress(made)
    return () => URL.revokeObjectURL(made)
  }, [blob])

  function share() {
    const files = [new File([blob], 'ttn.pdf', { type: 'application/pdf' })]
    if (navigator.canShare?.({ files })) navigator.share({ files, title: sharedAs }).catch(() => {})
  }
  return (
    <FullScreen label={title} onClose={onClose} isDark className="pw-pdf">
      <header className="pw-screen-bar">
        <Caption title={title} />
        <SmallButton onClick={tap(share)}>
          <Share size={15} /> Поділитись / Друк
        </SmallButton>
        <IconButton label="Закрити" onClick={onClose}>
          <X size={18} />
        </IconButton>
      </header>
      {address && <iframe title="ТТН" src={address} />}
    </FullScreen>
  )
}
