import { type Dispatch, type SetStateAction, useState } from 'react'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { ActionButton, CardError, useCardWrite } from '../cardWrite'
import { useUnsavedText } from '../editor/draft'
import { TextField } from '../fields'
import { registerUkrposhtaSender, type UkrposhtaSenderRequest } from '../shopsData'

type Sender = Omit<UkrposhtaSenderRequest, 'shop_id'>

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
  const [sender, setSender] = useState(EMPTY)
  const write = useCardWrite(2_500)
  const text = Object.values(sender).join('\n')
  const markSaved = useUnsavedText(text)

  const register = () => {
    if (NEEDED.some((name) => !sender[name].trim()))
      return write.setError("Заповніть: Прізвище, Ім'я, ІПН, Телефон, Індекс, Місто, Вулицю, Будинок")
    void write.run('register', async () => {
      await registerUkrposhtaSender({ shop_id: shopId, ...sender })
      markSaved(text)
      onChanged()
    })
  }
  const field = { sender, setSender }
  return (
    <>
      <div className="shop-pair">
        <Text {...field} name="last_name" label="Прізвище" />
        <Text {...field} name="first_name" label="Ім'я" />
      </div>
      <div className="shop-pair">
        <Text {...field} name="middle_name" label="По батькові" />
        <Text {...field} name="tin" label="ІПН (10 цифр)" inputMode="numeric" />
      </div>
      <Text {...field} name="phone" label="Телефон (0XXXXXXXXX)" type="tel" />
      <h5>Адреса відправлення</h5>
      <div className="shop-pair" data-narrow="first">
        <Text {...field} name="postcode" label="Індекс" inputMode="numeric" />
        <Text {...field} name="city" label="Місто" />
      </div>
      <div className="shop-pair">
        <Text {...field} name="region" label="Область" />
        <Text {...field} name="district" label="Район" />
      </div>
      <div className="shop-pair" data-narrow="last-two">
        <Text {...field} name="street" label="Вулиця" />
        <Text {...field} name="house" label="Будинок" />
        <Text {...field} name="apartment" label="Кв." />
      </div>
      <p className="shop-note">
        Реєструє відправника в Укрпошті (ФОП). Робиться один раз на ФОП. Без цього Укрпошта повертає «Sender should be
        filled».
      </p>
      <CardError text={write.error} />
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

interface TextProps {
  name: keyof Sender
  label: string
  sender: Sender
  setSender: Dispatch<SetStateAction<Sender>>
  type?: 'tel'
  inputMode?: 'numeric'
}
function Text({ name, sender, setSender, ...attributes }: TextProps) {
  return (
    <TextField
      {...attributes}
      value={sender[name]}
      onChange={(text) => setSender((known) => ({ ...known, [name]: text }))}
    />
  )
}
