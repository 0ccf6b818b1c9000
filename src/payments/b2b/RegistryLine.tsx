import { useEffect, useEffectEvent, useState } from 'react'
import type { B2bPayer, EdrLookupResult } from '../invoice'
import { digitsOf } from '../paymentLink'
import { lookUpFirm } from './b2bData'

interface Props {
  payer: B2bPayer
  /** `isFilledIn`: the registry's own doing, nothing that somebody typed or chose. */
  onChange: (change: Partial<B2bPayer>, isFilledIn?: boolean) => void
}

/** What the state registry knows of the payer's code. */
export function RegistryLine({ payer, onChange }: Props) {
  const code = digitsOf(payer.edrpou)
  if (code.length === 10) return <p className="kx-hint">ФОП за кодом у реєстрі не шукаємо — впишіть ПІБ вручну</p>
  return code.length === 8 && <FirmLine key={code} code={code} payer={payer} onChange={onChange} />
}

function FirmLine({ code, payer, onChange }: Props & { code: string }) {
  const [firm, setFirm] = useState<EdrLookupResult | 'failed'>()
  const handleAnswer = useEffectEvent((answer: EdrLookupResult) => {
    setFirm(answer)
    if (!answer.found) return
    const typedOr = (typed: string, known: string) => (typed.trim() ? typed : (known ?? ''))
    onChange({ name: typedOr(payer.name, answer.name), address: typedOr(payer.address, answer.address) }, true)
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
