import { LoaderCircle, Phone } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { ChosenItem, SearchPicker } from '@/ui_kit/SearchPicker'
import { useNpBranches, useNpCities } from '../npDirectoryData'
import type { NpSenderSettings } from '../npSender'
import { contactChoice, contactName, distinctContacts } from './contacts'
import { useCabinetSenders, useSenderContacts } from './senderData'
import type { SaveSender } from './useSenderSettings'

export interface SenderPartProps {
  settings: NpSenderSettings
  save: SaveSender
  shopId: number | undefined
}

/** Stands for a list until it is there. */
function Awaited({ error, onRetry }: { error: unknown; onRetry: () => unknown }) {
  if (error)
    return (
      <ReadProblem tone="negative" onRetry={onRetry}>
        {errorText(error)}
      </ReadProblem>
    )
  return (
    <p className="nps-loading" role="status">
      <LoaderCircle size={14} className="nps-turning" aria-hidden="true" />
      Завантажую…
    </p>
  )
}

export function Senders({ settings, save, shopId }: SenderPartProps) {
  const { data, error, mutate } = useCabinetSenders(shopId)
  if (!data) return <Awaited error={error} onRetry={mutate} />
  return (
    <div className="nps-list">
      {data.items?.map(({ Ref, Description, OwnershipFormDescription, EDRPOU }) => (
        <button
          key={Ref}
          type="button"
          aria-pressed={Ref === settings.sender_ref}
          onClick={() => save({ sender_ref: Ref, sender_name: Description })}
        >
          <span>
            <b>{Description}</b>
            <small className="kx-mono">
              {OwnershipFormDescription} · ЄДРПОУ {EDRPOU || '—'}
            </small>
          </span>
        </button>
      ))}
    </div>
  )
}

/** An address of the Nova Poshta cabinet would go on standing in for whatever is chosen here. */
const noBranch = { sender_warehouse_ref: null, sender_warehouse_name: null, sender_address_ref: null }

export function City({ settings, save, shopId }: SenderPartProps) {
  const [text, setText] = useState('')
  const cities = useNpCities(text, !settings.sender_city_ref, shopId)
  const label = 'Місто відправлення'
  if (settings.sender_city_ref)
    return (
      <ChosenItem
        label={label}
        isBare
        name={settings.sender_city_name ?? ''}
        onChange={() => save({ sender_city_ref: null, sender_city_name: null, ...noBranch })}
      />
    )
  return (
    <SearchPicker
      {...cities}
      label={label}
      isBare
      takesFocus
      placeholder="Київ, Львів, Стрий…"
      text={text}
      onText={setText}
      most={15}
      rowOf={({ Description, AreaDescription }) => ({
        text: Description,
        after: AreaDescription && `· ${AreaDescription}`,
      })}
      onPick={({ Ref, Description }) => {
        save({ sender_city_ref: Ref, sender_city_name: Description, ...noBranch })
        setText('')
      }}
    />
  )
}

export function Branch({ settings, save, shopId }: SenderPartProps) {
  const [text, setText] = useState('')
  const branches = useNpBranches(settings.sender_warehouse_ref ? null : settings.sender_city_ref, text, shopId)
  const label = 'Відділення / поштомат'
  if (settings.sender_warehouse_ref)
    return (
      <ChosenItem label={label} isBare name={settings.sender_warehouse_name ?? ''} onChange={() => save(noBranch)} />
    )
  return (
    <SearchPicker
      {...branches}
      label={label}
      isBare
      takesFocus
      placeholder="№ відділення або частина адреси"
      text={text}
      onText={setText}
      most={20}
      rowOf={({ Description }) => ({ text: Description })}
      onPick={({ Ref, Description }) =>
        save({ ...noBranch, sender_warehouse_ref: Ref, sender_warehouse_name: Description })
      }
    />
  )
}

export function Contacts({ settings, save, shopId }: SenderPartProps) {
  const { sender_ref, sender_contact_ref } = settings
  const { data, error, mutate } = useSenderContacts(sender_ref, shopId)
  const people = distinctContacts(data?.items ?? [], sender_contact_ref)
  const only = !sender_contact_ref && people.length === 1 ? people[0] : undefined
  const tried = useRef('')
  useEffect(() => {
    // Once: a refusal must not start it all over again.
    if (!only || tried.current === only.Ref) return
    tried.current = only.Ref
    save(contactChoice(only))
  })
  if (!data) return <Awaited error={error} onRetry={mutate} />
  return (
    <>
      {!sender_contact_ref && people.length > 1 && (
        <p className="nps-hint">Натисніть на контактну особу, щоб обрати її</p>
      )}
      <div className="nps-list">
        {people.map((person) => (
          <button
            key={person.Ref}
            type="button"
            aria-pressed={person.Ref === sender_contact_ref}
            onClick={() => save(contactChoice(person))}
          >
            <span>
              <b>{contactName(person)}</b>
              <small>
                <Phone size={11} aria-hidden="true" /> {person.Phones}
              </small>
            </span>
          </button>
        ))}
      </div>
    </>
  )
}
