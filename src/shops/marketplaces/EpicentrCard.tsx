import { KEY_PREFIXES } from '@/core/outside'
import { ConnectionCard } from '../ConnectionCard'
import { useEditor } from '../editor/context'
import { CardSaveButton, KeyField, UnlinkMarketplaceButton } from '../editor/OwnCard'

export function EpicentrCard() {
  const { shop } = useEditor()
  const hasKey = Boolean(shop?.has_epicentr)
  return (
    <ConnectionCard
      brand="epicentr"
      title="Епіцентр"
      subtitle={`Merchant API ключ (${KEY_PREFIXES.epicentr}…) — замовлення + ТТН`}
      isConnected={hasKey}
      summary={hasKey ? 'API ключ збережено' : 'Не налаштовано'}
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
      <div className="shop-actions">
        <CardSaveButton cardKey="epicentr" />
        {hasKey && <UnlinkMarketplaceButton cardKey="epicentr" title="Епіцентр" />}
      </div>
    </ConnectionCard>
  )
}
