import { X } from 'lucide-react'
import { Button } from '@/ui_kit/Button'
import { CopyButton } from '@/ui_kit/CopyButton'
import { IconButton } from '@/ui_kit/IconButton'
import { useRecordForm } from '@/ui_kit/useRecordForm'
import type { StorefrontSettings } from '../storefront'
import { BlockForm } from './BlockForm'
import { HideOutOfStockToggle } from './HideOutOfStockToggle'
import { StorefrontTemplatePicker } from './StorefrontTemplatePicker'
import { removeStorefrontAddress, STOREFRONT_ADDRESS, saveStorefrontAddress } from './settingsData'

const NAMES = { slug: 'Адреса вітрини' }

const OLD_ADDRESS = 'Посилання перестане відкриватись, адресу зможе зайняти будь-хто.'

export const storefrontAddress = (slug: string) => `${location.origin}/s/${slug}`

export const StorefrontBlock = ({ settings }: { settings: StorefrontSettings }) => (
  <>
    <AddressForm slug={settings.slug} />
    <StorefrontTemplatePicker template={settings.template} templates={settings.templates} />
    <HideOutOfStockToggle hide={Boolean(settings.hide_oos)} />
  </>
)

function AddressForm({ slug }: { slug: string | null }) {
  const { form, change, save, isBusy, error } = useRecordForm(
    STOREFRONT_ADDRESS,
    { slug: slug ?? '' },
    { names: NAMES, send: saveStorefrontAddress, otherwise: 'Помилка' },
  )
  function handleRemove(address: string) {
    if (confirm(`Прибрати адресу ${address}? ${OLD_ADDRESS}`)) void save({ slug: '' }, removeStorefrontAddress)
  }

  const address = slug && storefrontAddress(slug)
  function handleSave() {
    const isLeft = address && form.slug !== slug
    if (!isLeft || confirm(`Змінити адресу ${address}? ${OLD_ADDRESS}`)) void save()
  }
  return (
    <BlockForm title={NAMES.slug} error={error} onSubmit={handleSave}>
      <div className="sfs-row">
        <label className="kx-input sfs-slug">
          <span>{storefrontAddress('')}</span>
          <input
            aria-label={NAMES.slug}
            placeholder="myshop"
            autoCapitalize="off"
            spellCheck={false}
            value={form.slug}
            onChange={({ target }) => change({ slug: target.value })}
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
