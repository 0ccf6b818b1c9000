/*
 * Turns a user agent text into a short description of device, iOS version and browser. The tables
 * are searched from the top and the first match wins, so narrow signs must stand before broad
 * ones: Edge also names Chrome, and Chrome also names Safari.
 */
import { dotted } from '@/core/format'

const DEVICES = [
  [/Macintosh/, 'Mac'],
  [/Windows NT 10/, 'Windows 10/11'],
  [/Windows/, 'Windows'],
  [/Linux/, 'Linux'],
] as const

/** The group, where there is one, is the version. */
const BROWSERS = [
  [/Instagram/, 'браузер Instagram'],
  [/FBAN|FBAV/, 'браузер Facebook'],
  [/Telegram/i, 'браузер Telegram'],
  [/Viber/i, 'браузер Viber'],
  [/(?:EdgA?\/|EdgiOS\/?)(\d*)/, 'Edge'],
  [/(?:OP[RT]\/|OPiOS\/?)(\d*)/, 'Opera'],
  [/YaBrowser\/?(\d*)/, 'Яндекс'],
  [/CriOS\/(\d*)/, 'Chrome'],
  [/(?:FxiOS|Firefox)\/(\d*)/, 'Firefox'],
  [/Chrome\/(\d*)/, 'Chrome'],
  [/(?:Version\/(\d*).*)?Safari\//, 'Safari'],
  [/iPhone|iPad/, 'застосунок Kordyx або браузер усередині іншого застосунку'],
] as const

function deviceOf(agent: string) {
  const apple = ['iPad', 'iPhone'].find((name) => agent.includes(name))
  const [, version, model = ''] = /Android ([\d.]+)(?:; (.*?)(?: Build|\)))?/.exec(agent) ?? []
  // An iPhone or iPad is settled before DEVICES is searched, as its text also mentions Mac OS.
  if (apple || !version) return apple ?? DEVICES.find(([sign]) => sign.test(agent))?.[1]
  return dotted(`Android ${version}`, !/^(k|linux|wv)$/i.test(model.trim()) && model.trim())
}

/** Empty where nothing in the text is known. */
export function describeUserAgent(agent: string): string {
  // "CPU iPhone OS 17_4" gives 17 and 4, shown as "iOS 17.4".
  const [, major, minor] = /(?:iPhone|CPU) OS (\d+)_(\d+)/.exec(agent) ?? []
  const [sign, browser] = BROWSERS.find(([one]) => one.test(agent)) ?? []
  return dotted(
    deviceOf(agent),
    major && `iOS ${major}.${minor}`,
    sign && `${browser} ${sign.exec(agent)?.[1] ?? ''}`.trim(),
  )
}
