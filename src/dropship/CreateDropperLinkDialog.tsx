/*
 * Collects a name, prices and payment terms for the ticked SKUs and creates one dropper link from
 * them. `address` tells its two states apart: while it is undefined the form is shown and
 * submitting runs `create`; once it holds the link, a field for copying takes the form's place and
 * submitting sends nothing more. A failed write leaves `address` unset, so the form stays with
 * what was typed.
 */
import { Link2 } from 'lucide-react'
import { useState } from 'react'
import { ONLY_ONCE, useWrite } from '@/core/api/useWrite'
import { CopyField } from '@/ui_kit/CopyField'
import { FormDialog } from '@/ui_kit/FormDialog'
import { PLAIN_FAILURE } from './dropper'
import { createDropperLink } from './dropperData'
import { DropperLinkFields } from './link_form/DropperLinkFields'
import { buildDropperLinkPayload, dropshipSettingsOf, NO_NAME_TEXT, type TypedPrices } from './link_form/linkDraft'
import { NameField } from './link_form/NameField'

interface Props {
  /** In the order in which they were ticked. */
  skus: string[]
  names: Record<string, string>
  onCreated: () => void
  onClose: () => void
}

export default function CreateDropperLinkDialog({ skus, names, onClose, onCreated }: Props) {
  const [name, setName] = useState('')
  const [prices, setPrices] = useState<TypedPrices>(new Map())
  // Given as a function so that the settings are built for the first render only, not at each
  // keystroke.
  const [pay, setPay] = useState(() => dropshipSettingsOf())
  const [address, setAddress] = useState<string>()
  const { write, error, setError } = useWrite({ ...ONLY_ONCE, otherwise: PLAIN_FAILURE })

  async function create() {
    // A name of spaces alone counts as none, and no request is sent; a valid name goes out as
    // typed, untrimmed.
    if (!name.trim()) return setError(NO_NAME_TEXT)
    await write(async () => {
      const { url } = await createDropperLink({ name, sku_list: skus, ...buildDropperLinkPayload(skus, prices, pay) })
      // The origin has no slash at its end, so `url` has to be a path that starts with one.
      setAddress(location.origin + url)
      onCreated()
    })
  }

  return (
    <FormDialog
      isFinal
      icon={Link2}
      title="Посилання для дропера"
      subtitle={`${skus.length} товарів`}
      maxWidth={480}
      submitLabel={address ? 'Готово' : 'Створити посилання'}
      busyLabel="Створюю…"
      cancelLabel={address ? null : undefined}
      isDirty={!address && prices.size > 0}
      error={error}
      onSubmit={address ? () => true : create}
      onClose={onClose}
    >
      {address ? (
        <CopyField label="Готово — надішліть посилання дроперу:" value={address} copyLabel="Скопіювати" />
      ) : (
        <>
          <NameField name={name} onChange={setName} />
          <DropperLinkFields
            skus={skus}
            names={new Map(Object.entries(names))}
            prices={prices}
            setPrices={setPrices}
            pay={pay}
            setPay={setPay}
          />
        </>
      )}
    </FormDialog>
  )
}
