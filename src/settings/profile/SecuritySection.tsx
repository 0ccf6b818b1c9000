/*
 * Shows the second factor and the devices signed in to the account, and lets the user remove one
 * device or all the others. The account and the device list are separate reads, so either part can
 * appear before the other. The section decides which rows are this device, and both the row
 * buttons and the common button follow that decision.
 */
import { Monitor, Smartphone, Tablet } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { Pill } from '@/ui_kit/Pill'
import { useMe } from '../meData'
import type { DeviceSessionRecord } from '../records'
import { deviceLine, deviceTitle, formatDaysAgo } from './devices'
import { removeDevices, useDevices } from './profileData'
import { SecondFactor } from './SecondFactor'
import './profile.css'

export default function SecuritySection() {
  const read = useDevices()
  const { write, isBusy, error } = useWrite({ otherwise: 'Помилка' })
  // Empty while loading as well, which is why the heading adds a number only once data has come.
  const devices = read.data?.sessions ?? []
  // Two laptops with one browser look alike: only the server can tell them apart.
  const isMarked = devices.some(({ is_current }) => is_current)
  // Once the server has marked a session, that mark alone decides, and a missing mark means
  // another device. With no mark, every session with this browser's user agent counts as this one:
  // of three sessions where two match, only the third can be removed.
  const isThis = ({ is_current, user_agent }: DeviceSessionRecord) =>
    isMarked ? is_current === true : user_agent === navigator.userAgent
  // Leaves out whatever counts as this device, so the common button can't end the session in use.
  // An empty list disables the button.
  const others = devices.filter((device) => !isThis(device)).map(({ id }) => id)
  // The password field is dropped only when `has_password` is exactly false; if the answer lacks
  // it, the field is still shown.
  return (
    <div className="settings-stack">
      <Loaded read={useMe()}>
        {(me) => <SecondFactor isOn={me.totp_enabled} hasPassword={me.has_password !== false} />}
      </Loaded>
      <h3>Пристрої, з яких ви входили{read.data && ` · ${devices.length}`}</h3>
      <Loaded read={read} isEmpty={() => devices.length === 0} empty="Немає даних">
        {() => (
          <>
            <ul className="settings-items settings-box">
              {devices.map((device) => (
                <DeviceRow key={device.id} device={device} isThis={isThis(device)} />
              ))}
            </ul>
            <div className="settings-wrap">
              <Button
                size="lg"
                isBusy={isBusy}
                disabled={others.length === 0}
                onClick={() => write(() => removeDevices(others))}
              >
                Вийти на всіх інших пристроях
              </Button>
            </div>
            <ErrorNote error={error} />
            {!isMarked && (
              <p className="settings-quiet">
                Пристрої з таким самим браузером, як цей, видно як один. Щоб вийти й на них, змініть пароль.
              </p>
            )}
          </>
        )}
      </Loaded>
    </div>
  )
}

function DeviceRow({ device, isThis }: { device: DeviceSessionRecord; isThis: boolean }) {
  // Each row has its own write state, so removing one device doesn't disable the buttons of the
  // others.
  const { write, isBusy } = useWrite()
  // Any kind other than `mobile` or `tablet`, an empty string included, gets the monitor.
  const Icon = { mobile: Smartphone, tablet: Tablet }[device.device] ?? Monitor
  return (
    <li className="settings-item" title={device.user_agent}>
      <span className="settings-tile" data-tone={isThis ? 'accent' : undefined}>
        <Icon size={18} />
      </span>
      <div>
        <b>{deviceTitle(device)}</b> {isThis && <Pill tone="accent">цей пристрій</Pill>}
        <p className="settings-quiet profile-device-line">{deviceLine(device)}</p>
      </div>
      <span className="settings-quiet">{isThis ? 'зараз' : formatDaysAgo(device.last_seen_at)}</span>
      {!isThis && (
        <Button
          title="Прибрати пристрій зі списку"
          disabled={isBusy}
          onClick={() => write(() => removeDevices([device.id]))}
        >
          Прибрати
        </Button>
      )}
    </li>
  )
}
