/*
 * Draws the connection card for a site reached by an address and two keys, and saves or drops that
 * connection. SiteCard keeps the heading and summary, and SiteForm holds the typed texts and the
 * write state. On saving, the three texts travel as one triple through saveForm to the caller's
 * connect; afterwards the form is marked saved with empty keys and onChanged is called.
 */
import type { ReactNode } from 'react'
import type { ShopRecord } from '@/core/shop'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { saveForm } from '@/ui_kit/saveForm'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useCardTexts } from '../cardTexts'
import { ActionButton, DisconnectButton, useCardWrite } from '../cardWrite'
import { shopPart } from '../shopsData'

interface KeyTexts {
  label: string
  placeholder: string
  /**
   * Gets the text as typed, untrimmed and possibly empty, on each render. What it returns is shown
   * at the field and does not hold back the save button.
   */
  problem?: (text: string) => string | null
}
/**
 * The order is a contract: connect receives these three as positional arguments, so swapping two
 * would still compile, all being strings.
 */
type Site = [address: string, first: string, second: string]
interface Props extends ShopCardProps {
  brand: string
  title: string
  subtitle: string
  isConnected: boolean
  addressOf: (shop: ShopRecord) => string | null
  storedText: string
  addressLabel: string
  first: KeyTexts
  second: KeyTexts
  note: ReactNode
  busyLabel: string
  /** What a refusal without words means. */
  otherwise: string
  confirmText: string
  connect: (...site: Site) => Promise<unknown>
  disconnect: () => Promise<unknown>
}

/** A shop engine that is reached by its address and two keys. */
export function SiteCard({ title, subtitle, storedText, ...form }: Props) {
  // These are read from form, not split off from it, because SiteForm needs them too. A connected
  // shop whose address is null or empty shows storedText as its summary.
  const { brand, isConnected, addressOf, shop } = form
  return (
    <ConnectionCard
      brand={brand}
      title={title}
      subtitle={subtitle}
      isConnected={isConnected}
      summary={isConnected ? addressOf(shop) || storedText : 'Не налаштовано'}
    >
      <SiteForm {...form} />
    </ConnectionCard>
  )
}

const NO_KEYS = { first: '', second: '' }
/** Keys fit their own site alone: where a colleague has connected another one, all three of these stay, or none. */
const siteOf = (address: string, { first, second } = NO_KEYS): { site: Site } => ({
  site: [address.trim(), first.trim(), second.trim()],
})
/**
 * The text that stands for a whole site is its address, element 0, so neither key gets into it.
 */
const textOf = (_: string, site: unknown) => (site as string[])[0]

function SiteForm({
  brand,
  shop,
  isConnected,
  addressOf,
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
}: Omit<Props, 'title' | 'subtitle' | 'storedText'>) {
  const { texts, saved, field, markSaved } = useCardTexts({ address: addressOf(shop) ?? '', ...NO_KEYS })
  const write = useCardWrite()
  // Each of the three must hold more than spaces. Changing only the address of a connected shop
  // therefore takes typing both keys again.
  const isFilled = Object.values(texts).every((text) => text.trim())

  // Saving passes the address that was stored; disconnecting passes nothing and so keeps the typed
  // one. That is why the disconnect call below wraps it in an arrow: handed straight to then, it
  // would take the server's answer for an address.
  const finish = (address = texts.address) => {
    markSaved({ address, ...NO_KEYS })
    onChanged()
  }
  const save = () =>
    write.run(
      'save',
      async () => {
        // Reads the shop's present address with empty keys. The opened value below is built alike,
        // so the two can differ in the address alone, while the typed one differs by its keys even
        // where the address was left as it was.
        const record = shopPart(brand, shop.id, (now) => siteOf(addressOf(now) ?? ''))
        const typed = siteOf(texts.address, texts)
        const form = { opened: siteOf(saved.address), typed, names: { site: addressLabel }, textOf }
        const { whole } = await saveForm(record, form, ({ site }) => connect(...site))
        // Takes the address from what saveForm returned, already trimmed by siteOf when it is the
        // typed one, not from the field.
        finish(whole.site[0])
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
            disconnect={() => disconnect().then(() => finish())}
          />
        )}
      </div>
    </>
  )
}
