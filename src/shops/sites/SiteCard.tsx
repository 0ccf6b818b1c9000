import { type ReactNode, useState } from 'react'
import { ConnectionCard } from '../ConnectionCard'
import { ActionButton, CardError, useCardWrite } from '../cardWrite'
import { useUnsavedText } from '../editor/draft'
import { TextField } from '../fields'

interface KeyTexts {
  label: string
  placeholder: string
  problem?: (text: string) => string | null
}
interface Props {
  brand: string
  title: string
  subtitle: string
  isConnected: boolean
  storedAddress: string | null
  storedText: string
  addressLabel: string
  first: KeyTexts
  second: KeyTexts
  note: ReactNode
  busyLabel: string
  /** What a refusal without words means. */
  otherwise: string
  confirmText: string
  connect: (address: string, first: string, second: string) => Promise<unknown>
  disconnect: () => Promise<unknown>
  onChanged: () => void
}

/** A shop engine that is reached by its address and two keys. */
export function SiteCard({ brand, title, subtitle, isConnected, storedAddress, storedText, ...form }: Props) {
  return (
    <ConnectionCard
      brand={brand}
      title={title}
      subtitle={subtitle}
      isConnected={isConnected}
      summary={isConnected ? storedAddress || storedText : 'Не налаштовано'}
    >
      <SiteForm {...form} isConnected={isConnected} storedAddress={storedAddress} />
    </ConnectionCard>
  )
}

function SiteForm({
  isConnected,
  storedAddress,
  addressLabel,
  first,
  second,
  note,
  busyLabel,
  otherwise,
  confirmText,
  connect,
  disconnect,
  onChanged,
}: Omit<Props, 'brand' | 'title' | 'subtitle' | 'storedText'>) {
  const [address, setAddress] = useState(storedAddress ?? '')
  const [firstKey, setFirstKey] = useState('')
  const [secondKey, setSecondKey] = useState('')
  const write = useCardWrite()
  const text = [address, firstKey, secondKey].join('\n')
  const markSaved = useUnsavedText(text)
  const isFilled = [address, firstKey, secondKey].every((one) => one.trim())

  const finish = () => {
    setFirstKey((now) => (now === firstKey ? '' : now))
    setSecondKey((now) => (now === secondKey ? '' : now))
    markSaved(`${address}\n\n`)
    onChanged()
  }
  const save = () =>
    write.run(
      'save',
      async () => {
        await connect(address.trim(), firstKey.trim(), secondKey.trim())
        finish()
      },
      otherwise,
    )
  const end = () => {
    if (!confirm(confirmText)) return
    void write.run('end', async () => {
      await disconnect()
      finish()
    })
  }
  return (
    <>
      <TextField
        label={addressLabel}
        type="url"
        placeholder="https://myshop.com.ua"
        value={address}
        onChange={setAddress}
      />
      <TextField
        label={first.label}
        isMono
        placeholder={first.placeholder}
        problem={first.problem?.(firstKey)}
        value={firstKey}
        onChange={setFirstKey}
      />
      <TextField
        label={second.label}
        type="password"
        autoComplete="new-password"
        isMono
        placeholder={second.placeholder}
        problem={second.problem?.(secondKey)}
        value={secondKey}
        onChange={setSecondKey}
      />
      <p className="shop-hint">{note}</p>
      <CardError text={write.error} />
      <div className="shop-actions">
        <ActionButton
          write={write}
          action="save"
          label="Зберегти"
          busyLabel={busyLabel}
          disabled={!isFilled}
          onPress={save}
        />
        {isConnected && (
          <ActionButton
            write={write}
            action="end"
            label="Відключити"
            busyLabel="Відключаю…"
            look="danger"
            onPress={end}
          />
        )}
      </div>
    </>
  )
}
