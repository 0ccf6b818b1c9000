import { X } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { useKept } from '@/core/unsaved'
import { Button } from '@/ui_kit/Button'
import { CopyButton } from '@/ui_kit/CopyButton'
import { IconButton } from '@/ui_kit/IconButton'
import type { StorefrontSettings } from '../storefront'
import { BlockForm } from './BlockForm'
import { HideOutOfStockToggle } from './HideOutOfStockToggle'
import { StorefrontTemplatePicker } from './StorefrontTemplatePicker'
import { removeStorefrontAddress, saveStorefrontAddress } from './settingsData'

export const storefrontAddress = (slug: string) => `${location.origin}/s/${slug}`

export const StorefrontBlock = ({ settings }: { settings: StorefrontSettings }) => (
  <>
    <AddressForm slug={settings.slug} />
    <StorefrontTemplatePicker template={settings.template} templates={settings.templates} />
    <HideOutOfStockToggle hide={Boolean(settings.hide_oos)} />
  </>
)

function AddressForm({ slug }: { slug: string | null }) {
  const [text, setText, dropText] = useKept('storefront-address', slug ?? '')
  const { write, isBusy, error } = useWrite({ otherwise: 'Помилка' })

  const change = (work: () => Promise<unknown>) =>
    write(async () => {
      await work()
      dropText(text)
    })
  function handleRemove(address: string) {
    if (confirm(`Прибрати адресу ${address}? Посилання перестане відкриватись, адресу зможе зайняти будь-хто.`))
      void change(removeStorefrontAddress)
  }

  const address = slug && storefrontAddress(slug)
  return (
    <BlockForm title="Адреса вітрини" error={error} onSubmit={() => change(() => saveStorefrontAddress(text))}>
      <div className="sfs-row">
        <label className="kx-input sfs-slug">
          <span>{storefrontAddress('')}</span>
          <input
            aria-label="Адреса вітрини"
            placeholder="myshop"
            autoCapitalize="off"
            spellCheck={false}
            value={text}
            onChange={({ target }) => setText(target.value)}
          />
        </label>
        <Button type="submit" isBusy={isBusy} busyLabel="…">
          Зберегти
        </Button>
      </div>
      {address && (
        <div className="sfs-row">
          <a className="kx-op-link" href={address} target="_blank" rel="noopener noreferrer">
            {address}
          </a>
          <CopyButton text={address} copiedMs={1500} />
          <IconButton
            icon={X}
            title="Прибрати адресу вітрини"
            disabled={isBusy}
            onClick={() => handleRemove(address)}
          />
        </div>
      )}
    </BlockForm>
  )
}
