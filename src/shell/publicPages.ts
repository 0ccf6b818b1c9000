import type { PublicPageEntry } from '@/core/shell'
import { standIn } from './standin/standIn'

const lower = (text: string | undefined) => text?.toLowerCase()

/** Addresses that are open without signing in, for signed-in people as well; the first that matches is shown. */
export const PUBLIC_PAGES: PublicPageEntry[] = [
  { path: /^\/s\/([a-z0-9-]+)\/?$/i, load: standIn('Магазин'), props: ([, slug]) => ({ slug }) },
  { path: /^\/compare\/([a-z0-9-]+)\/?$/i, load: standIn('Порівняння'), props: ([, slug]) => ({ slug: lower(slug) }) },
  { path: /^\/integrations\/vchasno-kasa\/?$/i, load: standIn('Вчасно.Каса') },
  {
    path: /^\/mozhlyvosti(?:\/([a-z0-9-]+))?\/?$/i,
    load: standIn('Можливості'),
    props: ([, slug]) => ({ slug: lower(slug) }),
  },
  {
    path: /^\/dlya-kogo(?:\/([a-z0-9-]+))?\/?$/i,
    load: standIn('Для кого'),
    props: ([, slug]) => ({ slug: lower(slug) }),
  },
  { path: /^\/integrations\/?$/i, load: standIn('Інтеграції') },
  {
    path: /^\/integrations\/([a-z0-9-]+)\/?$/i,
    load: standIn('Інтеграція'),
    props: ([, slug]) => ({ slug: lower(slug) }),
  },
  { path: /^\/changelog\/?$/i, load: standIn('Що нового') },
  {
    path: /^\/iban\/?$/i,
    load: standIn('Посилання на оплату за IBAN', 'Покупець сканує код або відкриває посилання — і платить.'),
  },
  { path: /^\/pay\/([a-z0-9]+)\/?$/i, load: standIn('Оплата'), props: ([, code]) => ({ code }) },
  { path: /^\/blog(?:\/(\d+))?\/?$/, load: standIn('Блог'), props: ([, id]) => ({ postId: id ? Number(id) : null }) },
  { path: /^\/integration\/?$/, load: standIn('Підключення свого сайту') },
  { path: /^\/privacy\/?$/, load: standIn('Політика конфіденційності') },
  { path: /^\/data-deletion\/?$/, load: standIn('Видалення даних') },
  { path: /^\/terms\/?$/, load: standIn('Публічний договір') },
]
