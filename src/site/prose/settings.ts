import { OPERATOR_DETAILS, SITE_ORIGIN, SUPPORT_BOT_CHAT, SUPPORT_EMAIL } from '@/core/ownPages'

export const ORIGIN_HOST = new URL(SITE_ORIGIN).host

const SETTINGS: Record<string, string> = {
  ...OPERATOR_DETAILS,
  origin: SITE_ORIGIN,
  mail: `[${SUPPORT_EMAIL}](mailto:${SUPPORT_EMAIL})`,
  bot: SUPPORT_BOT_CHAT,
}

/** Fills `{{origin}}` and the like with what the deployment has named. */
export const withSettings = (source: string) => source.replace(/\{\{(\w+)\}\}/g, (mark, key) => SETTINGS[key] ?? mark)
