import { Plus, X } from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/ui_kit/Button'
import { IconButton } from '@/ui_kit/IconButton'
import { SearchPicker } from '@/ui_kit/SearchPicker'
import { type NpCity, useNpBranches, useNpCities } from '../npDirectoryData'
import { type NpSenderPoint, placeName } from '../npSender'
import { mainSwappedWith, withoutPoint } from './points'
import type { SenderPartProps } from './steps'

/** Other addresses that parcels leave from. */
export function NpSenderPointsEditor({ settings, save, shopId }: SenderPartProps) {
  const [isAdding, setAdding] = useState(false)
  const points = settings.sender_points ?? []

  function handleAdd(point: NpSenderPoint) {
    setAdding(false)
    const known = [settings.sender_warehouse_ref, ...points.map(({ warehouse_ref }) => warehouse_ref)]
    if (!known.includes(point.warehouse_ref)) save((now) => ({ sender_points: [...withoutPoint(now, point), point] }))
  }

  return (
    <section className="nps-box" aria-label="Додаткові адреси відправлення">
      <h3>Додаткові адреси відправлення</h3>
      <p className="kx-hint">
        Обрати адресу можна в панелі замовлення перед створенням ТТН. Автоматичні й масові ТТН ідуть з основної:{' '}
        {placeName(settings.sender_city_name, settings.sender_warehouse_name)}.
      </p>
      {points.length > 0 && (
        <ul className="nps-points">
          {points.map((point) => (
            <li key={point.warehouse_ref}>
              <span>{placeName(point.city_name, point.warehouse_name)}</span>
              <button type="button" className="wb-link" onClick={() => save((now) => mainSwappedWith(now, point))}>
                Зробити основною
              </button>
              <IconButton
                icon={X}
                title={`Видалити адресу ${point.warehouse_name}`}
                onClick={() => save((now) => ({ sender_points: withoutPoint(now, point) }))}
              />
            </li>
          ))}
        </ul>
      )}
      {isAdding ? (
        <PointSearch shopId={shopId} onAdd={handleAdd} onCancel={() => setAdding(false)} />
      ) : (
        <Button icon={Plus} className="nps-add" onClick={() => setAdding(true)}>
          Додати адресу
        </Button>
      )}
    </section>
  )
}

interface SearchProps extends Pick<SenderPartProps, 'shopId'> {
  onAdd: (point: NpSenderPoint) => void
  onCancel: () => void
}
function PointSearch({ shopId, onAdd, onCancel }: SearchProps) {
  const [cityText, setCityText] = useState('')
  const [branchText, setBranchText] = useState('')
  const [city, setCity] = useState<NpCity | null>(null)
  const cities = useNpCities(cityText, !city, shopId)
  const branches = useNpBranches(city?.Ref, branchText, shopId)
  return (
    <div className="nps-adding">
      {city ? (
        <>
          <b>{city.Description}</b>
          <SearchPicker
            key="branch"
            {...branches}
            label="Відділення відправлення"
            isBare
            takesFocus
            placeholder="№ відділення або частина адреси"
            text={branchText}
            onText={setBranchText}
            most={20}
            rowOf={({ Description }) => ({ text: Description })}
            onPick={(branch) =>
              onAdd({
                city_ref: city.Ref,
                city_name: city.Description,
                warehouse_ref: branch.Ref,
                warehouse_name: branch.Description,
              })
            }
          />
        </>
      ) : (
        <SearchPicker
          key="city"
          {...cities}
          label="Місто відправлення"
          isBare
          takesFocus
          placeholder="Місто: Київ, Львів, Стрий…"
          text={cityText}
          onText={setCityText}
          most={15}
          rowOf={({ Description, AreaDescription }) => ({
            text: Description,
            after: AreaDescription && `· ${AreaDescription}`,
          })}
          onPick={setCity}
        />
      )}
      <Button className="nps-add" onClick={onCancel}>
        Скасувати
      </Button>
    </div>
  )
}
