import { shownAddress } from '@/core/outside'
import { CHANNELS } from '@/core/vocab/channels'
import { useEditor } from '../editor/context'
import { KeyCard, KeyField, LoginFields } from '../editor/OwnCard'

export function PromCard() {
  const { shop } = useEditor()
  const hasToken = Boolean(shop?.has_prom)
  return (
    <KeyCard
      cardKey="prom"
      brand="prom"
      title="Prom.ua"
      subtitle="API token + логін/пароль (для ТТН ROZETKA Delivery)"
      isStored={hasToken}
      storedText={tokenSummary(shop?.has_prom_credentials)}
      unlinkTitle={hasToken && 'Prom'}
    >
      <KeyField
        field="prom_api_token"
        label="API token"
        placeholder={hasToken ? 'вставити новий токен' : 'вставити токен'}
      />
      <p className="shop-hint">
        Де взяти: <b>{shownAddress(CHANNELS.prom.cabinet)}</b> → Налаштування → Інтеграції / API → «Створити токен»
        (дозволи: замовлення, чат, доставка). Логін/пароль нижче — для виписки ТТН.
      </p>
      <LoginFields
        login="prom_login"
        password="prom_password"
        isStored={Boolean(shop?.has_prom_credentials)}
        placeholder={`email від ${shownAddress(CHANNELS.prom.cabinet)}`}
      />
      <p className="shop-note">
        Логін/пароль збережуться, але автоматичної виписки ТТН ROZETKA Delivery з Prom-замовлень нема: Prom приймає лише
        ЕН створені в їх кабінеті (зовнішні = порушення умов доставки).
      </p>
    </KeyCard>
  )
}

export const tokenSummary = (hasLogin = false) => `Токен збережено${hasLogin ? " · логін підв'язаний" : ''}`
