import { AlertCircle, Check } from 'lucide-react'
import { useState } from 'react'
import { KEY_PREFIXES, shownAddress } from '@/core/outside'
import { CHANNELS } from '@/core/vocab/channels'
import { Button } from '@/ui_kit/Button'
import { GradientSpinner } from '@/ui_kit/spinners'
import { useEditor } from '../editor/context'
import { useShopDraft } from '../editor/draft'
import { KeyCard, KeyField, LoginFields } from '../editor/OwnCard'
import { checkRozetkaLogin } from '../shopsData'
import { tokenSummary } from './PromCard'

interface CheckResult {
  state: 'checking' | 'ok' | 'fail'
  text: string
}

export function RozetkaCard() {
  const { shop } = useEditor()
  const [check, setCheck] = useState<CheckResult | null>(null)
  const hasToken = Boolean(shop?.has_rozetka)
  const hasLogin = Boolean(shop?.has_rozetka_credentials)
  return (
    <KeyCard
      cardKey="rozetka"
      brand="rozetka"
      title="Розетка"
      subtitle="API token + логін/пароль для ТТН"
      isStored={hasToken}
      storedText={tokenSummary(hasLogin)}
      unlinkTitle={(hasToken || hasLogin) && 'Розетку'}
      onUnlinked={() => setCheck(null)}
    >
      <KeyField
        field="rozetka_api_token"
        label="API token"
        ownPrefix={KEY_PREFIXES.rozetka}
        placeholder={hasToken ? 'вставити новий токен' : 'вставити токен'}
      />
      <p className="shop-hint">
        Де взяти: <b>{shownAddress(CHANNELS.rozetka.cabinet)}</b> → Налаштування → API → токен продавця (для замовлень /
        товарів). Логін/пароль нижче — для виписки ТТН.
      </p>
      <LoginFields
        login="rozetka_login"
        password="rozetka_password"
        isStored={hasLogin}
        type="email"
        placeholder="email"
      />
      <LoginCheck check={check} onCheck={setCheck} />
      <p className="shop-note">
        Логін/пароль кабінету Розетки потрібні для виписки ТТН Нова Пошта по Розетка-замовленнях. Якщо пароль змінився —
        онови тут і натисни «Перевірити логін».
      </p>
    </KeyCard>
  )
}

function LoginCheck({ check, onCheck }: { check: CheckResult | null; onCheck: (result: CheckResult) => void }) {
  const { shop } = useEditor()
  const draft = useShopDraft()
  const isChecking = check?.state === 'checking'

  const verify = async () => {
    if (!shop) return onCheck({ state: 'fail', text: 'Спершу збережіть ФОП, потім перевірте' })
    onCheck({ state: 'checking', text: '' })
    try {
      const answer = await checkRozetkaLogin(
        shop.id,
        draft.text('rozetka_login') || null,
        draft.text('rozetka_password') || null,
      )
      const state = answer.ok === true ? 'ok' : 'fail'
      onCheck({ state, text: answer.message || (state === 'ok' ? 'Логін працює' : 'Помилка') })
    } catch {
      onCheck({ state: 'fail', text: 'Не вдалось перевірити (мережа)' })
    }
  }
  return (
    <div className="shop-check">
      <Button disabled={isChecking} onClick={verify}>
        {isChecking ? <GradientSpinner size={13} /> : <Check size={14} strokeWidth={2.2} />}
        {isChecking ? 'Перевіряю…' : 'Перевірити логін'}
      </Button>
      {check && !isChecking && (
        <output data-state={check.state}>
          {check.state === 'ok' ? <Check size={14} strokeWidth={2.4} /> : <AlertCircle size={14} />}
          {check.text}
        </output>
      )}
    </div>
  )
}
