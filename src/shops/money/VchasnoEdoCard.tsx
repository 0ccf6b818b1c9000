import { CABINETS, shownAddress } from '@/core/outside'
import { TextField } from '@/ui_kit/Field'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useCardTexts } from '../cardTexts'
import { DisconnectButton, SaveRow, useCardWrite } from '../cardWrite'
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
      <TokenForm shop={shop} onChanged={onChanged} />
    </ConnectionCard>
  )
}

function TokenForm({ shop, onChanged }: Pick<ShopCardProps, 'shop' | 'onChanged'>) {
  const { texts, field, markSaved } = useCardTexts({ token: '' })
  const write = useCardWrite()

  const store = async (token: string) => {
    await saveShopFields(shop.id, { vchasno_edo_token: token })
    markSaved()
    onChanged()
  }
  return (
    <>
      <TextField {...field('token')} label="Токен Вчасно.ЕДО" isMono placeholder="вставте токен з кабінету Вчасно" />
      <p className="shop-hint">
        Де взяти: <b>{shownAddress(CABINETS.vchasnoEdo)}</b> → ліве меню <b>Співробітники</b> → клік по собі → блок{' '}
        <b>«Формування токена»</b> → «Копіювати токен». Робить лише адмін, потрібен тариф «Інтеграція». Підпис КЕП — у
        Вчасно (ключ до нас не потрапляє).
      </p>
      {/* The stored token is never shown, so an empty field says nothing of it. */}
      <SaveRow
        write={write}
        label="Зберегти токен"
        disabled={!texts.token.trim()}
        onSave={() => write.run('save', () => store(texts.token.trim()))}
      >
        {shop.has_vchasno_edo && (
          <DisconnectButton
            write={write}
            label="Відключити"
            question="Відключити Вчасно.ЕДО? Збережений токен буде видалено."
            disconnect={() => store('')}
          />
        )}
      </SaveRow>
    </>
  )
}
