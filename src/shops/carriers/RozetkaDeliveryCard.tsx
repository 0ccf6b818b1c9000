/*
 * Shows the field for the ROZETKA Delivery token, whose text and saving belong to the editor.
 */
import { useEditor } from '../editor/context'
import { KeyCard, KeyField } from '../editor/OwnCard'

export function RozetkaDeliveryCard() {
  const { shop } = useEditor()
  // False as well while there is no shop yet. Only this flag is known here, so the placeholder
  // tells that a token is stored without showing it.
  const hasToken = Boolean(shop?.has_rz_delivery)
  return (
    <KeyCard
      cardKey="rz_delivery"
      brand="rozetka-delivery"
      title="ROZETKA Delivery"
      subtitle="API токен для виписки ТТН"
      isStored={hasToken}
      storedText="API токен збережено"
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
    </KeyCard>
  )
}
