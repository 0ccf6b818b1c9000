import { useWrite } from '@/core/api/useWrite'
import { useKeptChanges } from '@/core/useKeptChanges'
import { AccountFieldset } from '@/ui_kit/AccountFieldset'
import { Button } from '@/ui_kit/Button'
import { FieldRow, TextField } from '@/ui_kit/Field'
import { overLatest } from '@/ui_kit/ownChanges'
import type { StorefrontPaymentSettings } from '../storefront'
import { BlockForm, Outcome, SAVED_MS } from './BlockForm'
import { ChoiceButtons } from './ChoiceButtons'
import { readPaymentSettings, savePaymentSettings } from './settingsData'

const PROVIDERS = [
  ['', 'Без оплати'],
  ['monobank', 'Monobank'],
  ['wayforpay', 'WayForPay'],
] as const
const SECRET = { type: 'password', autoComplete: 'new-password' }

const openChoice = ({ provider, wfp_account }: StorefrontPaymentSettings) => ({
  provider: provider ?? '',
  account: wfp_account ?? '',
})

export function PaymentsBlock({ settings }: { settings: StorefrontPaymentSettings }) {
  const { form, opened, change, drop } = useKeptChanges('storefront-payments', {
    ...openChoice(settings),
    token: '',
    secret: '',
  })
  const { write, isBusy, error, done } = useWrite({ otherwise: 'Помилка', doneMs: SAVED_MS })
  const { provider, account, token, secret } = form
  const set = (name: keyof typeof form) => (text: string) => change({ [name]: text })

  async function handleSubmit() {
    await write(async () => {
      const { whole } = await overLatest({
        opened: { provider: opened.provider, account: opened.account },
        typed: { provider, account },
        read: async () => openChoice(await readPaymentSettings()),
        names: { provider: 'Прийом оплат', account: 'merchantAccount' },
        textOf: (field, value) => (field === 'provider' ? PROVIDERS.find(([key]) => key === value)?.[1] : undefined),
      })
      await savePaymentSettings({
        provider: whole.provider || null,
        mono_acquire_token: token || undefined,
        ...(whole.provider === 'wayforpay' && { wfp_account: whole.account, wfp_secret: secret || undefined }),
      })
      drop()
    })
  }

  return (
    <BlockForm title="Прийом оплат (необов'язково)" onSubmit={handleSubmit}>
      <AccountFieldset>
        <ChoiceButtons<string> choices={PROVIDERS} value={provider} onChange={set('provider')} />
        {provider === 'monobank' && (
          <TextField
            {...SECRET}
            label="Monobank Acquiring токен (X-Token)"
            placeholder={settings.mono_set ? '•••••• (збережено, введи щоб змінити)' : 'токен з кабінету Monobank'}
            value={token}
            onChange={set('token')}
          />
        )}
        {provider === 'wayforpay' && (
          <FieldRow>
            <TextField
              label="merchantAccount"
              placeholder="merchant account"
              value={account}
              onChange={set('account')}
            />
            <TextField
              {...SECRET}
              label="merchantSecretKey"
              placeholder={settings.wfp_set ? '•••••• (збережено)' : 'secret key'}
              value={secret}
              onChange={set('secret')}
            />
          </FieldRow>
        )}
        <div className="sfs-row">
          <Button type="submit" isBusy={isBusy} busyLabel="…">
            Зберегти оплати
          </Button>
          <Outcome error={error} success={done !== null && 'Збережено'} />
        </div>
      </AccountFieldset>
    </BlockForm>
  )
}
