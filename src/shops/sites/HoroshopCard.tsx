import { Check, Store } from 'lucide-react'
import { useState } from 'react'
import type { ShopRecord } from '@/core/shop'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { ActionButton, CardError, useCardWrite } from '../cardWrite'
import { DialogOver } from '../DialogOver'
import { TextField } from '../fields'
import { checkHoroshop, connectHoroshop, disconnectHoroshop, type HoroshopAccess } from '../shopsData'

export function HoroshopCard({ shop, onChanged }: ShopCardProps) {
  const [isOpen, setOpen] = useState(false)
  // Each opening begins with what is stored.
  const [opening, setOpening] = useState(0)
  return (
    <>
      <ConnectionCard
        brand="horoshop"
        title="Horoshop"
        subtitle="Сайт на Horoshop — замовлення, статуси, залишки"
        isConnected={shop.has_horoshop}
        summary={shop.has_horoshop ? `${shop.horoshop_domain ?? ''} · пароль збережено` : 'Не налаштовано'}
        expandLabel={shop.has_horoshop ? 'Змінити' : 'Підключити'}
        onExpand={() => {
          setOpening(opening + 1)
          setOpen(true)
        }}
      />
      <DialogOver onClose={() => setOpen(false)}>
        <LiquidGlassModal open={isOpen} onClose={() => setOpen(false)} maxWidth={520} zIndex={1300}>
          <LGHeader
            icon={Store}
            title="Horoshop"
            subtitle="Замовлення з сайту в Kordyx, статуси й залишки — на сайт"
            onClose={() => setOpen(false)}
          />
          <HoroshopForm
            key={opening}
            shop={shop}
            onDone={() => {
              setOpen(false)
              onChanged()
            }}
          />
        </LiquidGlassModal>
      </DialogOver>
    </>
  )
}

const OTHERWISE = 'Не вдалось — перевірте домен, логін і пароль'

function HoroshopForm({ shop, onDone }: { shop: ShopRecord; onDone: () => void }) {
  const [domain, setDomain] = useState(shop.horoshop_domain ?? '')
  const [login, setLogin] = useState(shop.horoshop_login ?? '')
  const [password, setPassword] = useState('')
  const [warehouse, setWarehouse] = useState(shop.horoshop_warehouse ?? '')
  const [note, setNote] = useState('')
  const write = useCardWrite()
  const isReady = Boolean(domain.trim() && login.trim() && (password || shop.has_horoshop))

  const act = (action: string, work: (access: HoroshopAccess) => Promise<void>) => {
    setNote('')
    const access = {
      domain: domain.trim(),
      login: login.trim(),
      password: password || null,
      warehouse: warehouse.trim() || null,
    }
    void write.run(action, () => work(access), OTHERWISE)
  }
  const check = () =>
    act('check', async (access) => {
      const { message } = await checkHoroshop(shop.id, access)
      setNote(message || 'Доступ є')
    })
  const save = () =>
    act('save', async (access) => {
      await connectHoroshop(shop.id, access)
      onDone()
    })
  const end = () => {
    if (!confirm('Відключити Horoshop? Замовлення, що вже в Kordyx, лишаться.')) return
    act('end', async () => {
      await disconnectHoroshop(shop.id)
      onDone()
    })
  }
  return (
    <div className="shop-dialog kx-glass-scope">
      <p className="shop-hint">
        В адмінці сайту → «Налаштування» → «Адміни» створіть окремого адміністратора для Kordyx (не використовуйте свій
        основний вхід) і впишіть його логін і пароль нижче. Доступ до API дає тариф Horoshop PRO або вищий.
      </p>
      <TextField label="Домен сайту" placeholder="myshop.com.ua" value={domain} onChange={setDomain} />
      <div className="shop-pair">
        <TextField label="Логін адміністратора" placeholder="kordyx" value={login} onChange={setLogin} />
        <TextField
          label="Пароль"
          type="password"
          autoComplete="new-password"
          placeholder={shop.has_horoshop ? 'збережено — впишіть, лише щоб змінити' : 'пароль цього адміністратора'}
          value={password}
          onChange={setPassword}
        />
      </div>
      <TextField
        label="Склад для залишків (необовʼязково)"
        placeholder="office"
        value={warehouse}
        onChange={setWarehouse}
      />
      <p className="shop-hint">
        Щоб залишки Складу Kordyx ішли на сайт за артикулом, на сайті має бути ввімкнено «Облік залишків на складах».
        Впишіть «Назву для синхронізації» складу з адмінки. Порожньо — залишки на сайт не надсилаємо.
      </p>
      <CardError text={write.error} />
      {note && (
        <output className="shop-good">
          <Check size={14} strokeWidth={2.4} />
          {note}
        </output>
      )}
      <div className="shop-actions" data-end>
        {shop.has_horoshop && (
          <ActionButton
            write={write}
            action="end"
            label="Відключити"
            busyLabel="Відключаю…"
            look="danger"
            onPress={end}
          />
        )}
        <ActionButton
          write={write}
          action="check"
          label="Перевірити"
          busyLabel="Перевіряю…"
          look="plain"
          disabled={!isReady}
          onPress={check}
        />
        <ActionButton write={write} action="save" label="Зберегти" disabled={!isReady} onPress={save} />
      </div>
    </div>
  )
}
