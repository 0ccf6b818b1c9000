import { ConnectionCard } from '../ConnectionCard'
import { useEditor } from '../editor/context'
import { CardSaveButton, KeyField } from '../editor/OwnCard'

export function RozetkaDeliveryCard() {
  const { shop } = useEditor()
  const hasToken = Boolean(shop?.has_rz_delivery)
  return (
    <ConnectionCard
      brand="rozetka-delivery"
      title="ROZETKA Delivery"
      subtitle="API токен для виписки ТТН"
      isConnected={hasToken}
      summary={hasToken ? 'API токен збережено' : 'Не налаштовано'}
    >
      <KeyField
        field="rz_delivery_api_token"
        label="API token"
        placeholder={hasToken ? 'вставити новий UUID' : 'UUID токен з кабінету Rozetka'}
      />
      <p className="shop-note">
        Знайдеш у кабінеті Rozetka → Модулі → ROZETKA Delivery → Налаштування. Це окремий токен, не той що для
        замовлень/каталога.
      </p>
      <div className="shop-actions">
        <CardSaveButton cardKey="rz_delivery" />
      </div>
    </ConnectionCard>
  )
}
