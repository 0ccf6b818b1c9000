import { useRef, useState } from 'react'
import { safeHref } from '@/core/safeLink'
import { ChipChoice } from './EditorControls'

const DEVICES = [
  ['phone', 'Телефон'],
  ['desktop', 'Компʼютер'],
] as const

function copyScroll(from: HTMLIFrameElement | null, to: HTMLIFrameElement) {
  try {
    to.contentWindow?.scrollTo(0, from?.contentWindow?.scrollY ?? 0)
  } catch {
    // A page of another origin tells nothing: the new one begins at its top.
  }
}

/**
 * Each address gets a frame of its own, which takes the old one's place once it has loaded: the preview never blinks,
 * and adds no steps to the history that Back closes the editor by.
 */
export function LandingPreview({ address, isMobile }: { address: string | undefined; isMobile: boolean }) {
  const [device, setDevice] = useState<'phone' | 'desktop'>('phone')
  const [shown, setShown] = useState<string>()
  const shownFrame = useRef<HTMLIFrameElement>(null)
  const addresses = [...new Set([shown, safeHref(address)])].filter(Boolean)
  return (
    <section className="le-preview">
      {!isMobile && <ChipChoice small options={DEVICES} value={device} onChange={setDevice} />}
      <div className="le-device" data-device={isMobile ? undefined : device}>
        {!shown && <p className="ah-hint">Превʼю зʼявиться після завантаження</p>}
        {addresses.map((one) => (
          <iframe
            key={one}
            ref={one === shown ? shownFrame : undefined}
            title="Превʼю лендинга"
            src={one}
            data-loading={one !== shown}
            onLoad={({ currentTarget }) => {
              copyScroll(shownFrame.current, currentTarget)
              setShown(one)
            }}
          />
        ))}
      </div>
    </section>
  )
}
