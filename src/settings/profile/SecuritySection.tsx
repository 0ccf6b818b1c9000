import { Monitor, Smartphone, Tablet } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { atFirstClick } from '@/ui_kit/atFirstClick'
import { Button } from '@/ui_kit/Button'
import { Loaded } from '@/ui_kit/Loaded'
import { Pill } from '@/ui_kit/Pill'
import { useMe } from '../meData'
import type { DeviceSessionRecord } from '../records'
import { deviceLine, deviceTitle, formatDaysAgo } from './devices'
import { removeDevice, useDevices } from './profileData'
import { SecondFactor } from './SecondFactor'
import './profile.css'

export default function SecuritySection() {
  const read = useDevices()
  const devices = read.data?.sessions ?? []
  return (
    <div className="settings-stack">
      <Loaded read={useMe()}>{(me) => <SecondFactor isOn={me.totp_enabled} />}</Loaded>
      <h3>Пристрої, з яких ви входили{read.data && ` · ${devices.length}`}</h3>
      <Loaded read={read} isEmpty={() => devices.length === 0} empty="Немає даних">
        {() => (
          <ul className="settings-items settings-box">
            {devices.map((device) => (
              <DeviceRow key={device.id} device={device} />
            ))}
          </ul>
        )}
      </Loaded>
    </div>
  )
}

function DeviceRow({ device }: { device: DeviceSessionRecord }) {
  const { write, isBusy } = useWrite()
  const isThis = device.user_agent === navigator.userAgent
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
          onClick={atFirstClick(() => write(() => removeDevice(device.id)))}
        >
          Прибрати
        </Button>
      )}
    </li>
  )
}
