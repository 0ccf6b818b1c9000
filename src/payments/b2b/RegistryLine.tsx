import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { B2bPayer, EdrLookupResult } from '../invoice'
import { digitsOf } from '../paymentLink'
import { lookUpFirm } from './b2bData'
import { type Firm, filledInBy } from './b2bForm'

interface Props {
  payer: B2bPayer
  /** `isFilledIn`: the registry's own doing, nothing that somebody typed or chose. */
  onChange: (change: Partial<B2bPayer>, isFilledIn?: boolean) => void
}

/** What the state registry knows of the payer's code. */
export function RegistryLine({ payer, onChange }: Props) {
  const code = digitsOf(payer.edrpou)
  const lastFirm = useRef<Firm>(undefined)
  if (code.length === 10) return <p className="kx-hint">ФОП за кодом у реєстрі не шукаємо — впишіть ПІБ вручну</p>
  return code.length === 8 && <FirmLine key={code} {...{ code, payer, onChange, lastFirm }} />
}

interface FirmProps extends Props {
  code: string
  /** That of the code before, which may have been a slip. */
  lastFirm: RefObject<Firm | undefined>
}
function FirmLine({ code, payer, onChange, lastFirm }: FirmProps) {
  const [firm, setFirm] = useState<EdrLookupResult | 'failed'>()
  const handleAnswer = useEffectEvent((answer: EdrLookupResult) => {
    setFirm(answer)
    if (!answer.found) return
    onChange(filledInBy(answer, payer, lastFirm.current), true)
    lastFirm.current = answer
  })
  useEffect(() => {
    let isWanted = true
    lookUpFirm(code).then(
      (answer) => isWanted && handleAnswer(answer),
      () => setFirm('failed'),
    )
    return () => {
      isWanted = false
    }
  }, [code])

  if (firm === 'failed') return null
  const { text, isWarning } = firm ? registryText(firm) : { text: 'Шукаю в ЄДР…', isWarning: false }
  return (
    <p className="kx-hint b2b-registry" role="status" data-warning={isWarning || undefined}>
      {text}{' '}
      {firm?.found && (payer.name !== firm.name || payer.address !== firm.address) && (
        <button
          type="button"
          className="kx-op-link"
          onClick={() => onChange({ name: firm.name, address: firm.address })}
        >
          Підставити назву й адресу
        </button>
      )}
    </p>
  )
}

function registryText(firm: EdrLookupResult): { text: string; isWarning: boolean } {
  if (firm.found) {
    const opening = firm.closed ? 'Увага: у ЄДР позначено як припинене. ' : 'З ЄДР: '
    const director = firm.director ? ` · керівник ${firm.director}` : ''
    return { text: opening + (firm.name_short || firm.name) + director, isWarning: firm.closed }
  }
  if (firm.reason === 'registry') return { text: `Реєстр: ${firm.message} Впишіть дані вручну.`, isWarning: true }
  if (firm.reason === 'unavailable')
    return { text: 'Реєстр зараз не відповідає — впишіть дані вручну або спробуйте пізніше', isWarning: false }
  return { text: 'У ЄДР такого коду немає — перевірте цифри або впишіть дані вручну', isWarning: true }
}
