import { Camera, ScanBarcode, Square } from 'lucide-react'
import type { KeyboardEvent, RefObject } from 'react'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import type { SellableItem } from '@/stock/stock'
import { Button } from '@/ui_kit/Button'
import { CameraView } from '@/ui_kit/CameraView'
import { typeInto, useCaughtCodes } from '@/ui_kit/useCaughtCodes'
import { useCodeReader } from '@/ui_kit/useCodeReader'

const CAMERA_PROBLEMS = {
  unsupported: 'Камера не підтримується — користуйся сканером або пошуком',
  refused: 'Немає доступу до камери',
}

interface Props {
  field: RefObject<HTMLInputElement | null>
  text: string
  onText: (text: string) => void
  find: (code: string) => Promise<SellableItem | undefined>
  onFound: (item: SellableItem) => void
  onProblem: (text: string) => void
}
/** One field for the search and for a scanner that types, and the camera beside it. */
export function GoodsSearch({ field, text, onText, find, onFound, onProblem }: Props) {
  useCaughtCodes(field, true)
  async function lookupCode(code: string) {
    // The same code may be scanned again before its goods are found, and has to come into an empty field.
    onText('')
    try {
      const item = await find(code)
      if (item) return onFound(item)
    } catch {
      onProblem('Не вдалося знайти товар')
    }
    // The scanner may be in the middle of the next code by now. Else what is typed next takes this one's place.
    const own = field.current
    if (!own || own.value) return
    typeInto(own, code)
    if (own === document.activeElement) own.select()
  }
  const reader = useCodeReader({ onCode: lookupCode, onProblem: (problem) => onProblem(CAMERA_PROBLEMS[problem]) })

  function handleKey(event: KeyboardEvent<HTMLInputElement>) {
    if (event.key !== 'Enter') return
    event.preventDefault()
    reader.read(text)
  }
  return (
    <div className="pos-search">
      <div>
        <ScanBarcode size={18} aria-hidden="true" />
        <input
          ref={field}
          className="lg-input"
          aria-label="Штрих-код, назва або артикул"
          placeholder="Скануйте штрих-код або шукайте назву / артикул"
          // biome-ignore lint/a11y/noAutofocus: a scanner types wherever the focus is
          autoFocus={!NO_AUTO_KEYBOARD}
          inputMode="search"
          autoComplete="off"
          autoCapitalize="off"
          spellCheck={false}
          value={text}
          onChange={({ target }) => onText(target.value)}
          onKeyDown={handleKey}
        />
        <Button
          size="lg"
          title="Сканувати камерою"
          aria-pressed={reader.isOn}
          onClick={reader.isOn ? reader.stop : reader.start}
        >
          {reader.isOn ? <Square size={16} /> : <Camera size={16} />}
          {reader.isOn ? 'Стоп' : <span>Камера</span>}
        </Button>
      </div>
      <CameraView reader={reader} />
    </div>
  )
}
