/*
 * Shows whether this phone gets notifications and offers the step that fits its state: ask for
 * permission, open the system settings, register the phone or send a test. The state combines the
 * system's permission with the server's count of devices. Both actions go through `run`, which
 * resets the old success text and hands the work to `write`, whose error is shown at the bottom.
 */
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { BottomSheet } from '../BottomSheet'
import { ErrorLine, GlassButton, PrimaryButton, Waiting } from '../controls'
import { haptic, IS_IOS_NATIVE, openExternal } from '../native'
import { actedForEmail } from '../session/phoneSession'
import { enablePush, sendTestPush, usePushPermission, usePushStatus } from './pushData'

/** The push service names the phone a moment later, and only then is it sent to the server. */
const REGISTERED_AFTER_MS = 1500

export function NotificationsSheet({ onClose }: { onClose: () => void }) {
  const [permission, setPermission] = usePushPermission()
  const { data: status, error: statusError, mutate: readStatus } = usePushStatus()
  const [success, setSuccess] = useState('')
  const { write, isRunning, error } = useWrite()
  const isGranted = permission === 'granted'
  // Permission alone is not enough: granted with 0 known devices still counts as off.
  const isOn = isGranted && Boolean(status?.devices)
  // Needs a read status with a count of exactly 0, so the offer to register does not flash up
  // while the status is loading.
  const isUnknown = isGranted && status?.configured && status.devices === 0

  function run(key: string, work: () => Promise<void>) {
    haptic()
    // Clears the earlier success first, so it cannot stand beside the outcome of the new attempt.
    setSuccess('')
    // The key tells the actions apart, so the test button shows as busy only during the test.
    void write(work, { key })
  }
  async function enable() {
    // Rethrown as an `Error` with a text, because a failure of the native call may come without a
    // message to show.
    const given = await enablePush().catch((problem) => {
      throw new Error(problem?.message || 'Не вдалося увімкнути')
    })
    // Updates the sheet from the answer itself: after a refusal the settings button replaces the
    // prompt without another check.
    setPermission(given)
    if (given === 'granted') setTimeout(() => readStatus(), REGISTERED_AFTER_MS)
  }
  async function test() {
    // The status is read again whether or not the sending worked, and the test does not wait for
    // that reading.
    const { ok, message } = await sendTestPush().finally(() => void readStatus())
    // The request can succeed while its answer says the push was not sent; throwing puts that case
    // on the same path as a failed request.
    if (!ok) throw new Error(message || 'Не надіслано')
    setSuccess(message || 'Надіслано')
  }
  function handleSettings() {
    haptic()
    openExternal('app-settings:')
  }

  // No badge while the permission is unknown, which outside the iPhone app is permanent, as it is
  // not asked for there.
  const badge = permission && (
    <span className="ph-pill" data-tone={isOn ? 'green' : 'red'}>
      {isOn ? 'Увімкнено' : 'Вимкнено'}
    </span>
  )
  // The prefix test covers both "prompt" and "prompt-with-rationale". With 0 devices, someone
  // acting in another person's account gets an explanation instead of the register button, because
  // `registerDevice` does not send the phone's token in that mode.
  return (
    <BottomSheet title="Сповіщення" actions={badge} onClose={onClose}>
      <div className="ph-stack ph-prose">
        <p>
          Нові замовлення й повідомлення покупців приходять на телефон, навіть коли застосунок закритий. Співробітники
          отримують лише те, до чого мають доступ.
        </p>
        {!IS_IOS_NATIVE && <p className="ph-notice">Сповіщення доступні в застосунку Kordyx для iPhone.</p>}
        {permission === 'denied' && (
          <>
            <p className="ph-notice" data-tone="amber">
              Сповіщення вимкнені в системі. Увімкніть їх: Параметри iPhone → Kordyx → Сповіщення → «Дозволити
              сповіщення».
            </p>
            <PrimaryButton onClick={handleSettings}>Відкрити налаштування телефону</PrimaryButton>
          </>
        )}
        {permission?.startsWith('prompt') && (
          <PrimaryButton onClick={() => run('enable', enable)}>Увімкнути сповіщення</PrimaryButton>
        )}
        {isGranted && !status && statusError && <Waiting error={statusError} onRetry={readStatus} />}
        {isGranted && status?.configured === false && <p>Сервер сповіщень ще налаштовується — спробуйте пізніше.</p>}
        {isUnknown && actedForEmail() && <p>Ви у чужому акаунті: його сповіщення на ваш телефон не приходять.</p>}
        {isUnknown && !actedForEmail() && (
          <>
            <p>Телефон ще не зареєстровано для сповіщень.</p>
            <PrimaryButton onClick={() => run('enable', enable)}>Зареєструвати телефон</PrimaryButton>
          </>
        )}
        {isGranted && (
          <GlassButton isBusy={isRunning('test')} busyLabel="Надсилаю…" onClick={() => run('test', test)}>
            Надіслати тестове
          </GlassButton>
        )}
        {success && (
          <p className="ph-notice" data-tone="green" role="status">
            {success}
          </p>
        )}
        <ErrorLine>{error}</ErrorLine>
      </div>
    </BottomSheet>
  )
}
