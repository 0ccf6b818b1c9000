import { Link2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { normKey } from '@/core/format'
import { FormDialog } from '@/ui_kit/FormDialog'
import { type DropperLinkRecord, PLAIN_FAILURE } from '../dropper'
import { readAllSkus, type StockSku, saveDropperLink } from '../dropperData'
import { DropperLinkFields } from './DropperLinkFields'
import { buildDropperLinkPayload, dropshipSettingsOf, NO_NAME_TEXT, typedPricesOf, withSkus } from './linkDraft'
import { NameField } from './NameField'
import { SkuChooser } from './SkuChooser'

type Names = ReadonlyMap<string, string>
const withNames = (known: Names, goods: readonly StockSku[]): Names =>
  new Map([...known, ...goods.map(({ sku, name }) => [normKey(sku), name] as const)])

export function EditDropperLinkDialog({ link, onClose }: { link: DropperLinkRecord; onClose: () => void }) {
  const [name, setName] = useState(link.name)
  const [skus, setSkus] = useState<readonly string[]>(link.sku_list)
  const [prices, setPrices] = useState(() => typedPricesOf(link))
  const [pay, setPay] = useState(() => dropshipSettingsOf(link))
  const [names, setNames] = useState<Names>(new Map())
  const writing = useWrite({ otherwise: PLAIN_FAILURE })

  const edited = { name, sku_list: skus, ...buildDropperLinkPayload(skus, prices, pay) }
  const [asOpened] = useState(() => JSON.stringify(edited))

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
    return writing.write(() => saveDropperLink(link.id, edited))
  }

  return (
    <FormDialog
      icon={Link2}
      title="Редагувати посилання дропера"
      subtitle={`${skus.length} товарів`}
      isDirty={JSON.stringify(edited) !== asOpened}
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
