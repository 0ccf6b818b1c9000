import { CABINETS, shownAddress } from '@/core/outside'
import { TextField } from '@/ui_kit/Field'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useCardTexts } from '../cardTexts'
import { SaveRow, useCardWrite } from '../cardWrite'
import { saveShopFields } from '../shopsData'

export function VchasnoEdoCard({ shop, onChanged }: ShopCardProps) {
  return (
    <ConnectionCard
      brand="vchasno"
      accent={[34, 197, 94]}
      title="Вчасно.ЕДО (документообіг)"
      subtitle="Надсилання рахунків / накладних / актів на підпис КЕП"
      isConnected={shop.has_vchasno_edo}
      summary={shop.has_vchasno_edo ? 'Підключено' : 'Не підключено'}
      expandLabel={shop.has_vchasno_edo ? 'Змінити' : 'Підключити'}
    >
      <TokenForm shopId={shop.id} onChanged={onChanged} />
    </ConnectionCard>
  )
}

function TokenForm({ shopId, onChanged }: { shopId: number; onChanged: () => void }) {
  const { texts, field, markSaved } = useCardTexts({ token: '' })
  const write = useCardWrite()

  /** An empty field removes the stored token. */
  const save = () =>
    write.run('save', async () => {
      await saveShopFields(shopId, { vchasno_edo_token: texts.token.trim() })
      markSaved()
      onChanged()
    })
  return (
    <>
      <TextField {...field('token')} label="Токен Вчасно.ЕДО" isMono placeholder="вставте токен з кабінету Вчасно" />
      <p className="shop-hint">
        Де взяти: <b>{shownAddress(CABINETS.vchasnoEdo)}</b> → ліве меню <b>Співробітники</b> → клік по собі → блок{' '}
        <b>«Формування токена»</b> → «Копіювати токен». Робить лише адмін, потрібен тариф «Інтеграція». Підпис КЕП — у
        Вчасно (ключ до нас не потрапляє).
      </p>
      <SaveRow write={write} label="Зберегти токен" onSave={save} />
    </>
  )
}
