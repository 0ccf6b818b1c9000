import type { ReactNode } from 'react'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { ConnectionCard } from '../ConnectionCard'
import { useCardTexts } from '../cardTexts'
import { ActionButton, DisconnectButton, useCardWrite } from '../cardWrite'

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
  const { texts, field, markSaved } = useCardTexts({ address: storedAddress ?? '', first: '', second: '' })
  const write = useCardWrite()
  const isFilled = Object.values(texts).every((text) => text.trim())

  const finish = () => {
    markSaved({ first: '', second: '' })
    onChanged()
  }
  const save = () =>
    write.run(
      'save',
      async () => {
        await connect(texts.address.trim(), texts.first.trim(), texts.second.trim())
        finish()
      },
      otherwise,
    )
  return (
    <>
      <TextField {...field('address')} label={addressLabel} type="url" placeholder="https://myshop.com.ua" />
      <TextField
        {...field('first')}
        label={first.label}
        isMono
        placeholder={first.placeholder}
        problem={first.problem?.(texts.first)}
      />
      <TextField
        {...field('second')}
        label={second.label}
        type="password"
        autoComplete="new-password"
        isMono
        placeholder={second.placeholder}
        problem={second.problem?.(texts.second)}
      />
      <p className="shop-hint">{note}</p>
      <ErrorNote error={write.error} />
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
          <DisconnectButton
            write={write}
            label="Відключити"
            busyLabel="Відключаю…"
            question={confirmText}
            disconnect={() => disconnect().then(finish)}
          />
        )}
      </div>
    </>
  )
}
