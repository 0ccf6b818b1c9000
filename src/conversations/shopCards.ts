import { BinotelCard } from './cards/BinotelCard'
import { InstagramCard, OlxCard } from './cards/consentCards'
import { TikTokCard, ViberNumberCard, WhatsAppCard } from './cards/EchatChannelCard'
import { EchatVoipCard } from './cards/EchatVoipCard'
import { SmsProviderCard } from './cards/SmsProviderCard'
import { StreamTelecomCard } from './cards/StreamTelecomCard'
import { TelegramCard } from './cards/TelegramCard'
import { ViberBotCard } from './cards/ViberBotCard'

/** The shop editor shows them all together, so they come in one bundle. */
export const CONTACT_CARDS = {
  telegram: TelegramCard,
  viber_bot: ViberBotCard,
  viber_number: ViberNumberCard,
  whatsapp: WhatsAppCard,
  tiktok: TikTokCard,
  binotel: BinotelCard,
  echat_voip: EchatVoipCard,
  stream: StreamTelecomCard,
  sms: SmsProviderCard,
  olx: OlxCard,
  instagram: InstagramCard,
}
