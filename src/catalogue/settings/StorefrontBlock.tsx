import { X } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { useKeptChanges } from '@/core/useKeptChanges'
import { Button } from '@/ui_kit/Button'
import { CopyButton } from '@/ui_kit/CopyButton'
import { IconButton } from '@/ui_kit/IconButton'
import { overLatest } from '@/ui_kit/ownChanges'
import type { StorefrontSettings } from '../storefront'
import { BlockForm } from './BlockForm'
import { HideOutOfStockToggle } from './HideOutOfStockToggle'
import { StorefrontTemplatePicker } from './StorefrontTemplatePicker'
import { readStorefrontSettings, removeStorefrontAddress, saveStorefrontAddress } from './settingsData'

const NAMES = { slug: 'Адреса вітрини' }
const fieldsOf = ({ slug }: Pick<StorefrontSettings, 'slug'>) => ({ slug: slug ?? '' })

export const storefrontAddress = (slug: string) => `${location.origin}/s/${slug}`

export const StorefrontBlock = ({ settings }: { settings: StorefrontSettings }) => (
  <>
    <AddressForm slug={settings.slug} />
    <StorefrontTemplatePicker template={settings.template} templates={settings.templates} />
    <HideOutOfStockToggle hide={Boolean(settings.hide_oos)} />
  </>
)

function AddressForm({ slug }: { slug: string | null }) {
  const { form, opened, change, drop } = useKeptChanges('storefront-address', fieldsOf({ slug }))
  const { write, isBusy, error } = useWrite({ otherwise: 'Помилка' })

  const handleSave = () =>
    write(async () => {
      const read = async () => fieldsOf(await readStorefrontSettings())
      const { whole } = await overLatest({ opened, typed: form, read, names: NAMES })
      await saveStorefrontAddress(whole.slug)
      drop()
    })
  function handleRemove(address: string) {
    if (confirm(`Прибрати адресу ${address}? Посилання перестане відкриватись, адресу зможе зайняти будь-хто.`))
      void write(() => removeStorefrontAddress().then(() => drop({ slug: '' })))
  }

  const address = slug && storefrontAddress(slug)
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
