/*
 * Shows the fields for the three Ukrposhta tokens, which the editor holds and `KeyCard` frames as
 * one card.
 */
import { useEditor } from '../editor/context'
import { KeyCard, KeyField } from '../editor/OwnCard'

export function UkrposhtaCard() {
  const { shop } = useEditor()
  // One flag stands for all three tokens, so the placeholders change together and do not tell
  // which one is stored. The same flag makes the sender card appear in `SHOP_CARDS`.
  const hasTokens = Boolean(shop?.has_ukrposhta)
  return (
    <KeyCard
      cardKey="ukrposhta"
      brand="ukrposhta"
      title="Укрпошта"
      subtitle="eCom + StatusTracking + Counterparty"
      isStored={hasTokens}
      storedText="Токени збережені"
    >
      <KeyField
        field="ukrposhta_bearer"
        label="Bearer eCom"
        placeholder={hasTokens ? 'вставити новий Bearer eCom' : 'PRODUCTION BEARER eCom'}
      />
      <KeyField
        field="ukrposhta_bearer_status"
        label="Bearer StatusTracking"
        placeholder={hasTokens ? 'вставити новий Bearer StatusTracking' : 'PRODUCTION BEARER StatusTracking'}
      />
      <KeyField
        field="ukrposhta_counterparty"
        label="Counterparty token"
        placeholder={hasTokens ? 'вставити новий Counterparty' : 'PROD_COUNTERPARTY TOKEN'}
      />
      <p className="shop-note">Отримати в кабінеті Укрпошти → API</p>
    </KeyCard>
  )
}
