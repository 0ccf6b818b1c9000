import { Link2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { formatUah, normKey, parseAmount } from '@/core/format'
import { isSameValue } from '@/core/merged'
import { FormDialog } from '@/ui_kit/FormDialog'
import { saveForm } from '@/ui_kit/saveForm'
import { type DropperLinkRecord, PLAIN_FAILURE } from '../dropper'
import { readAllSkus, readDropperLink, saveDropperLink } from '../dropperData'
import type { StockSku } from '../dropshipContract'
import { DropperLinkFields } from './DropperLinkFields'
import {
  dropshipSettingsOf,
  type LinkForm,
  linkBodyOf,
  linkFormOf,
  NO_NAME_TEXT,
  typedPricesOf,
  withSkus,
} from './linkDraft'
import { NameField } from './NameField'
import { SkuChooser } from './SkuChooser'

type Names = ReadonlyMap<string, string>
const withNames = (known: Names, goods: readonly StockSku[]): Names =>
  new Map([...known, ...goods.map(({ sku, name }) => [normKey(sku), name] as const)])

const FIELD_NAMES = {
  name: 'Назва дропера',
  prices: 'Ціни для дропера',
  prepay_required: 'Передоплата',
  pay_iban: 'IBAN',
  pay_card: 'Номер картки',
  pay_recipient: 'Отримувач',
  pay_code: 'ЄДРПОУ / РНОКПП',
  ship_mode: 'Хто відправляє',
  ship_shop_id: 'ФОП, що відправляє',
  seller_prepay: 'Застава, грн',
  hold_days: 'Днів до виплати',
  debt_limit: 'Межа боргу, грн',
  refusal_fee: 'Утримання за відмову, грн',
  cod_fee_pct: 'Комісія за післяплату, %',
}
const textOf = (field: string, value: unknown) => {
  if (field === 'ship_mode') return value === 'seller' ? 'Ви' : 'Дропер'
  if (field !== 'prices') return undefined
  return Object.entries(value as LinkForm['prices'])
    .filter(([, price]) => price)
    .map(([sku, price]) => `${sku.toUpperCase()}: ${formatUah(parseAmount(price), { unit: 'грн', digits: 'exact' })}`)
    .join('\n')
}

export function EditDropperLinkDialog({ link, onClose }: { link: DropperLinkRecord; onClose: () => void }) {
  const [name, setName] = useState(link.name)
  const [skus, setSkus] = useState<readonly string[]>(link.sku_list)
  const [prices, setPrices] = useState(() => typedPricesOf(link))
  const [pay, setPay] = useState(() => dropshipSettingsOf(link))
  const [names, setNames] = useState<Names>(new Map())
  const writing = useWrite({ otherwise: PLAIN_FAILURE })

  const edited: LinkForm = { name, sku_list: skus, prices: Object.fromEntries(prices), ...pay }
  const [opened] = useState(edited)

  useEffect(() => {
    readAllSkus().then(
      ({ items }) => setNames((known) => withNames(known, items)),
      // Without their names the goods are shown by their SKUs.
      () => {},
    )
  }, [])

  function add(goods: readonly StockSku[]) {
    setNames((known) => withNames(known, goods))
    setSkus((list) => withSkus(list, goods))
  }
  function save() {
    if (!name.trim()) return writing.setError(NO_NAME_TEXT)
    if (skus.length === 0) return writing.setError('Оберіть хоча б один товар')
    return writing.write(async () => {
      const read = async () => {
        const now = await readDropperLink(link.id)
        return now && linkFormOf(now)
      }
      const form = { opened, typed: edited, lists: ['sku_list' as const], names: FIELD_NAMES, textOf }
      await saveForm({ key: `dropper-link:${link.id}`, read }, form, (whole) =>
        saveDropperLink(link.id, linkBodyOf(whole)),
      )
    })
  }

  return (
    <FormDialog
      isFinal
      icon={Link2}
      title="Редагувати посилання дропера"
      subtitle={`${skus.length} товарів`}
      isDirty={!isSameValue(edited, opened)}
      canSubmit={!writing.isRunning('all')}
      error={writing.error}
      onSubmit={save}
      onClose={onClose}
    >
      <NameField name={name} onChange={setName} />
      <SkuChooser skus={skus} writing={writing} onAdd={add} onChange={setSkus} />
      <DropperLinkFields skus={skus} names={names} prices={prices} setPrices={setPrices} pay={pay} setPay={setPay} />
    </FormDialog>
  )
}
