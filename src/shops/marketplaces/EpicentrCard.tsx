import { KEY_PREFIXES } from '@/core/outside'
import { useEditor } from '../editor/context'
import { KeyCard, KeyField } from '../editor/OwnCard'

export function EpicentrCard() {
  const { shop } = useEditor()
  const hasKey = Boolean(shop?.has_epicentr)
  return (
    <KeyCard
      cardKey="epicentr"
      brand="epicentr"
      title="Епіцентр"
      subtitle={`Merchant API ключ (${KEY_PREFIXES.epicentr}…) — замовлення + ТТН`}
      isStored={hasKey}
      storedText="API ключ збережено"
      unlinkTitle={hasKey && 'Епіцентр'}
    >
      <KeyField
        field="epicentr_api_token"
        label="API ключ (Bearer)"
        ownPrefix={KEY_PREFIXES.epicentr}
        placeholder={hasKey ? `новий ключ ${KEY_PREFIXES.epicentr}…` : `${KEY_PREFIXES.epicentr}… з кабінету продавця`}
      />
      <p className="shop-hint">
        Кабінет продавця Епіцентр → інтеграції/API. Синхронізуються замовлення, статуси й виписка ТТН. Залишки/ціни в
        Епіцентр — через фід (XML), не через цей ключ.
      </p>
    </KeyCard>
  )
}
