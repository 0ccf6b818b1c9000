/*
 * Registers the shop's sender with Ukrposhta. The form keeps its texts in `useCardTexts`, checks
 * that the needed ones are filled in, sends them all together with the shop id and then reports
 * the change to the editor. The card shows only whether a sender is registered, not its data.
 */
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useCardTexts } from '../cardTexts'
import { ActionButton, useCardWrite } from '../cardWrite'
import type { UkrposhtaSenderRequest } from '../shopsContract'
import { registerUkrposhtaSender } from '../shopsData'

type Sender = Omit<UkrposhtaSenderRequest, 'shop_id'>

/**
 * Serves as the stored texts too, because the registered data is not read back. The form therefore
 * opens empty even for a registered sender, and any field with text in it counts as unsaved.
 */
const EMPTY: Sender = {
  last_name: '',
  first_name: '',
  middle_name: '',
  tin: '',
  phone: '',
  postcode: '',
  region: '',
  district: '',
  city: '',
  street: '',
  house: '',
  apartment: '',
}
/**
 * The middle name, region, district and apartment may stay empty. The message in `register` names
 * these eight in the same order, so change both together.
 */
const NEEDED = ['last_name', 'first_name', 'tin', 'phone', 'postcode', 'city', 'street', 'house'] as const

export function UkrposhtaSenderCard({ shop, onChanged }: ShopCardProps) {
  const isRegistered = shop.has_ukrposhta_sender
  return (
    <ConnectionCard
      brand="ukrposhta"
      title="Укрпошта — відправник"
      subtitle="Дані ФОПа-відправника (потрібні для виписки ТТН)"
      isConnected={isRegistered}
      summary={isRegistered ? 'Відправник зареєстрований' : 'Не налаштовано — ТТН не виписати'}
      expandLabel={isRegistered ? 'Змінити' : 'Налаштувати'}
    >
      <SenderForm shopId={shop.id} onChanged={onChanged} />
    </ConnectionCard>
  )
}

function SenderForm({ shopId, onChanged }: { shopId: number; onChanged: () => void }) {
  const { texts, field, markSaved } = useCardTexts(EMPTY)
  // In milliseconds: the sign of success stays half a second longer than the usual 2,000.
  const write = useCardWrite(2_500)

  const register = () => {
    // Spaces alone count as empty. The check ends before `write.run`, so no request starts and the
    // button does not turn busy.
    if (NEEDED.some((name) => !texts[name].trim()))
      return write.setError("Заповніть: Прізвище, Ім'я, ІПН, Телефон, Індекс, Місто, Вулицю, Будинок")
    void write.run('register', async () => {
      await registerUkrposhtaSender({ shop_id: shopId, ...texts })
      // Has to come before `onChanged`: it tells the editor at once that this card holds nothing
      // unsaved, and by that the editor decides whether it may close. If the request throws,
      // neither call runs and the typed texts stay unsaved.
      markSaved()
      onChanged()
    })
  }
  return (
    <>
      <div className="shop-pair">
        <TextField {...field('last_name')} label="Прізвище" />
        <TextField {...field('first_name')} label="Ім'я" />
      </div>
      <div className="shop-pair">
        <TextField {...field('middle_name')} label="По батькові" />
        <TextField {...field('tin')} label="ІПН (10 цифр)" inputMode="numeric" />
      </div>
      <TextField {...field('phone')} label="Телефон (0XXXXXXXXX)" type="tel" />
      <h5>Адреса відправлення</h5>
      <div className="shop-pair" data-narrow="first">
        <TextField {...field('postcode')} label="Індекс" inputMode="numeric" />
        <TextField {...field('city')} label="Місто" />
      </div>
      <div className="shop-pair">
        <TextField {...field('region')} label="Область" />
        <TextField {...field('district')} label="Район" />
      </div>
      <div className="shop-pair" data-narrow="last-two">
        <TextField {...field('street')} label="Вулиця" />
        <TextField {...field('house')} label="Будинок" />
        <TextField {...field('apartment')} label="Кв." />
      </div>
      <p className="shop-note">
        Реєструє відправника в Укрпошті (ФОП). Робиться один раз на ФОП. Без цього Укрпошта повертає «Sender should be
        filled».
      </p>
      <ErrorNote error={write.error} />
      <div className="shop-actions">
        <ActionButton
          write={write}
          action="register"
          label="Зареєструвати відправника"
          busyLabel="Реєструю..."
          doneLabel="Зареєстровано ✓"
          onPress={register}
        />
      </div>
    </>
  )
}
