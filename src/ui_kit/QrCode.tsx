import { useEffect, useState } from 'react'
import './QrCode.css'

/** A PNG, dark on white in both themes: not every scanner reads the reverse. */
export async function qrDataUrl(text: string, width = 360): Promise<string> {
  const { toDataURL } = await import('qrcode')
  return toDataURL(text, { width, margin: 1, color: { dark: '#0E0E13', light: '#FFFFFF' } })
}

/** Nothing while it is drawn, `null` where it can't be; never the code of an earlier text. */
export function useQrPicture(text: string | null, width?: number): string | null | undefined {
  const [drawn, setDrawn] = useState<{ text: string; picture: string | null }>()
  useEffect(() => {
    if (!text) return
    let isWanted = true
    void qrDataUrl(text, width)
      .catch(() => null)
      .then((picture) => isWanted && setDrawn({ text, picture }))
    return () => {
      isWanted = false
    }
  }, [text, width])
  return drawn?.text === text ? drawn.picture : undefined
}

interface Props {
  text: string
  /** What it leads to, for those who can't see it. */
  label: string
  size?: number
}
/** Keeps its place while it is drawn. */
export function QrCode({ text, label, size = 180 }: Props) {
  const picture = useQrPicture(text, size * 3)
  return (
    <span className="kx-qr" style={{ width: size }}>
      {picture && <img src={picture} alt={label} />}
      {picture === null && 'Не вдалося показати QR-код'}
    </span>
  )
}
