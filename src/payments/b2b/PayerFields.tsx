import { X } from 'lucide-react'
import { type MouseEvent, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { dotted } from '@/core/format'
import { Field, TextField } from '@/ui_kit/Field'
import { IconButton } from '@/ui_kit/IconButton'
import type { B2bPayer, SavedPayer } from '../invoice'
import { forgetPayer } from './b2bData'
import { payerOf, payersLike } from './b2bForm'
import { RegistryLine } from './RegistryLine'
import { SuggestingInput } from './SuggestingInput'

interface Props {
  payer: B2bPayer
  saved: readonly SavedPayer[]
  onChange: (payer: B2bPayer, isFilledIn?: boolean) => void
}
export function PayerFields({ payer, saved, onChange }: Props) {
  const [payers, setPayers] = useState(saved)
  const { write } = useWrite({ notice: 'Платника не забуто' })
  const change = (part: Partial<B2bPayer>, isFilledIn?: boolean) => onChange({ ...payer, ...part }, isFilledIn)

  function handleForget(event: MouseEvent, { id, name }: SavedPayer) {
    event.stopPropagation()
    const forget = async () => {
      await forgetPayer(id)
      setPayers((all) => all.filter((one) => one.id !== id))
    }
    const text = 'Його реквізити більше не підставлятимуться, доки не випишете йому новий рахунок.'
    void write(forget, { asks: { title: `Забути платника «${name}»?`, text, verb: 'Забути', isDanger: true } })
  }
  return (
    <>
      <Field label="Платник *">
        {(control) => (
          <SuggestingInput
            {...control}
            placeholder="ТОВ «Назва» або ФОП"
            value={payer.name}
            items={payersLike(payers, payer.name)}
            keyOf={({ id }) => id}
            onChange={(name) => change({ name })}
            onPick={(known) => onChange(payerOf(known))}
          >
            {(known) => (
              <>
                <span>
                  {known.name}
                  <small>{dotted(known.edrpou ? `ЄДРПОУ ${known.edrpou}` : 'без ЄДРПОУ', known.address)}</small>
                </span>
                <IconButton icon={X} title="Забути платника" onClick={(event) => handleForget(event, known)} />
              </>
            )}
          </SuggestingInput>
        )}
      </Field>
      <div className="b2b-codes">
        <TextField
          label="ЄДРПОУ"
          inputMode="numeric"
          placeholder="8 цифр"
          isMono
          value={payer.edrpou}
          onChange={(edrpou) => change({ edrpou })}
        />
        <TextField
          label="IBAN платника"
          placeholder="UA…"
          isMono
          value={payer.iban}
          onChange={(iban) => change({ iban })}
        />
        <RegistryLine payer={payer} onChange={change} />
      </div>
      <TextField label="Адреса" value={payer.address} onChange={(address) => change({ address })} />
    </>
  )
}
