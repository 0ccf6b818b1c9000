import { isValidEdrpou } from '@/core/taxCodes'
import { FieldRow, TextField } from '@/ui_kit/Field'
import { DigitsField } from '@/ui_kit/NumberFields'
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
          <DigitsField
            label="Код ЄДРПОУ"
            placeholder="8 цифр"
            maxLength={8}
            isMono
            value={edrpou}
            onChange={(digits) => change({ edrpou: digits })}
            problem={isWrong ? 'Код не проходить перевірку контрольної цифри — перевірте ЄДРПОУ' : null}
          />
          {!isWrong && <p className="kx-hint">Назву організації Нова Пошта підставить сама за кодом</p>}
        </div>
      )}
      <FieldRow>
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
      </FieldRow>
    </>
  )
}
