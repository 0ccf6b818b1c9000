import { isValidEdrpou } from '@/core/taxCodes'
import { TextField } from '@/ui_kit/Field'
import { SegField } from '@/ui_kit/SegField'
import { isPhoneValid } from '../phone'
import type { FormPartProps } from './NpWaybillDialog'

export function Recipient({ form, change }: FormPartProps) {
  const { isFirm, edrpou } = form
  const isWrong = edrpou.length === 8 && !isValidEdrpou(edrpou)
  return (
    <>
      <SegField
        label="Одержувач"
        options={[
          ['person', 'Фізична особа'],
          ['firm', 'Юридична особа'],
        ]}
        value={isFirm ? 'firm' : 'person'}
        onChange={(kind) => change(kind === 'firm' ? { isFirm: true } : { isFirm: false, payment: 'Cash' })}
      />
      {isFirm && (
        <div className="np-code">
          <TextField
            label="Код ЄДРПОУ"
            placeholder="8 цифр"
            inputMode="numeric"
            isMono
            value={edrpou}
            onChange={(text) => change({ edrpou: text.replace(/\D/g, '').slice(0, 8) })}
            problem={isWrong ? 'Код не проходить перевірку контрольної цифри — перевірте ЄДРПОУ' : null}
          />
          {!isWrong && <p className="wb-hint">Назву організації Нова Пошта підставить сама за кодом</p>}
        </div>
      )}
      <div className="wb-row">
        <TextField
          label={isFirm ? 'Контактна особа (ПІБ)' : 'ПІБ одержувача'}
          placeholder="Прізвище Ім'я"
          value={form.name}
          onChange={(name) => change({ name })}
        />
        <TextField
          label="Телефон"
          placeholder="380XXXXXXXXX"
          type="tel"
          value={form.phone}
          onChange={(phone) => change({ phone })}
          problem={isPhoneValid(form.phone) ? null : 'Формат 380XXXXXXXXX'}
        />
      </div>
    </>
  )
}
