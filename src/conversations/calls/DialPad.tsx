/*
 * A button that opens a dial pad, from which a call is requested through requestClickToCall.
 * Typing, pasting and the keys on screen all pass through dialledText, so the kept number holds
 * nothing but characters that can be dialled. One result value drives the rest: it blocks a second
 * request, feeds the hint below the keys and, after a success, leads to closing and clearing the
 * pad.
 */
import { Delete, Grid3x3, Phone } from 'lucide-react'
import { type FormEvent, useEffect, useRef, useState } from 'react'
import { useKept } from '@/core/useKept'
import { Button } from '@/ui_kit/Button'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { canDial, DIAL_KEYS, dialledText } from '../call'
import { type ClickToCallResult, requestClickToCall } from '../callsData'
import { useSoftphone } from '../softphoneState'
import './DialPad.css'

/**
 * Captions and nothing more: addKey gets the key itself. The keys 1, * and # have no entry and
 * show an empty caption.
 */
const DIAL_KEY_LETTERS: Record<string, string> = {
  2: 'ABC',
  3: 'DEF',
  4: 'GHI',
  5: 'JKL',
  6: 'MNO',
  7: 'PQRS',
  8: 'TUV',
  9: 'WXYZ',
  0: '+',
}
/**
 * Leaves the message of success on screen long enough to be read before the pad closes.
 */
const CLOSES_AFTER_MS = 1_800

/** The number stays while the pad is closed and on other pages, until it has been called. */
export function DialPadButton() {
  const field = useRef<HTMLInputElement>(null)
  const [isOpen, setOpen] = useState(false)
  const [number, setNumber, dropNumber] = useKept('dialled', '')
  const [result, setResult] = useState<ClickToCallResult | 'calling' | null>(null)
  // The string 'calling' has to be ruled out first, as only an answer has "ok".
  const isPlaced = result !== 'calling' && Boolean(result?.ok)
  // After a success the button stays off until the pad has closed, so a second press cannot call
  // again. After a failure it is on, and the same number can be tried once more.
  const mayCall = canDial(number) && result !== 'calling' && !isPlaced

  useEffect(() => {
    if (!isOpen) return
    // Waits a frame, so that the opened pad can be drawn before its field is focused. If the field
    // is not there, nothing happens.
    requestAnimationFrame(() => {
      field.current?.focus()
      // A number that was left there gives way to the next one.
      field.current?.select()
    })
  }, [isOpen])

  // With the whole number selected, as it is right after opening, a key starts a new one: "0501"
  // and 7 give "7". In other cases the key goes to the end, wherever the caret stands. Without a
  // field both ends are undefined and the key is appended.
  function addKey(key: string) {
    const { selectionStart, selectionEnd } = field.current ?? {}
    const isReplaced = selectionStart === 0 && selectionEnd === number.length
    setNumber(dialledText(isReplaced ? key : number + key))
  }
  // The form can also be submitted with Enter, hence the check of mayCall here besides the
  // disabled button.
  async function handleCall(event: FormEvent) {
    event.preventDefault()
    if (!mayCall) return
    setResult('calling')
    const answer = await requestClickToCall(number)
    setResult(answer)
    // A refusal keeps the pad open with the number and the message.
    if (!answer.ok) return
    // The function still holds the number of the render that was submitted, so dropNumber is told
    // which number was called, even if the field has changed since.
    setTimeout(() => {
      setOpen(false)
      dropNumber(number)
      setResult(null)
    }, CLOSES_AFTER_MS)
  }

  return (
    <>
      <Button icon={Grid3x3} onClick={() => setOpen(true)}>
        Набрати номер
      </Button>
      <ThemedPortal>
        <LiquidGlassModal open={isOpen} maxWidth={272} label="Набрати номер" onClose={() => setOpen(false)}>
          <form className="kx-dialpad" onSubmit={handleCall}>
            <button type="button" className="kx-dp-close" onClick={() => setOpen(false)}>
              Скасувати
            </button>
            <input
              ref={field}
              className="kx-dp-num"
              type="tel"
              data-kept
              aria-label="Номер телефону"
              placeholder="Номер"
              autoComplete="off"
              data-long={number.length > 12 || undefined}
              value={number}
              onChange={({ target }) => setNumber(dialledText(target.value))}
            />
            <div className="kx-dp-grid">
              {DIAL_KEYS.map((key) => (
                <button key={key} type="button" className="kx-dp-key" onClick={() => addKey(key)}>
                  <span className="kx-dp-digit">{key}</span>
                  <span className="kx-dp-letters" aria-hidden>
                    {DIAL_KEY_LETTERS[key]}
                  </span>
                </button>
              ))}
              <button type="submit" className="kx-dp-call" aria-label="Подзвонити" disabled={!mayCall}>
                <Phone size={22} />
              </button>
              {number && (
                <button
                  type="button"
                  className="kx-dp-del"
                  aria-label="Стерти"
                  onClick={() => setNumber(number.slice(0, -1))}
                >
                  <Delete size={22} />
                </button>
              )}
            </div>
            <Hint result={result} />
          </form>
        </LiquidGlassModal>
      </ThemedPortal>
    </>
  )
}

/**
 * Before a call it says how the talk will go, depending on whether the softphone in the browser is
 * ready. Afterwards the answer's message takes that place, coloured by success or failure; an
 * answer without a message falls back to the same forecast.
 */
function Hint({ result }: { result: ClickToCallResult | 'calling' | null }) {
  const isInBrowser = useSoftphone().status === 'ready'
  const outlook = isInBrowser ? 'Розмова піде через браузер' : 'Спершу задзвонить ваша трубка, потім — номер'
  if (result === 'calling') return <output className="kx-dp-hint">Дзвоню…</output>
  return <output className={`kx-dp-hint ${result ? (result.ok ? 'ok' : 'bad') : ''}`}>{result?.msg ?? outlook}</output>
}
