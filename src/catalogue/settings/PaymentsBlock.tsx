import { AccountFieldset } from '@/ui_kit/AccountFieldset'
import { Button } from '@/ui_kit/Button'
import { FieldRow, TextField } from '@/ui_kit/Field'
import { useRecordForm } from '@/ui_kit/useRecordForm'
import type { StorefrontPaymentSettings } from '../storefront'
import { BlockForm, Outcome, SAVED_MS } from './BlockForm'
import { ChoiceButtons } from './ChoiceButtons'
import { PAYMENT_SETTINGS, paymentForm, savePaymentSettings } from './settingsData'

const PROVIDERS = [
  ['', 'Без оплати'],
  ['monobank', 'Monobank'],
  ['wayforpay', 'WayForPay'],
] as const
const SECRET = { type: 'password', autoComplete: 'new-password' }

const FORM = {
  names: { provider: 'Прийом оплат', account: 'merchantAccount' },
  textOf: (field: string, value: unknown) =>
    field === 'provider' ? PROVIDERS.find(([key]) => key === value)?.[1] : undefined,
  send: savePaymentSettings,
  hasSecret: true,
  otherwise: 'Помилка',
  doneMs: SAVED_MS,
}

export function PaymentsBlock({ settings }: { settings: StorefrontPaymentSettings }) {
  const { form, change, save, isBusy, error, done } = useRecordForm(PAYMENT_SETTINGS, paymentForm(settings), FORM)
  const { provider, account, token, secret } = form
  const set = (name: keyof typeof form) => (text: string) => change({ [name]: text })

  return (
    <BlockForm title="Прийом оплат (необов'язково)" onSubmit={() => save()}>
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
