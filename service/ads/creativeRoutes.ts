import { PHOTO_LIMIT_MB, VIDEO_LIMIT_MB } from '@/ads/creative'
import { contentDisposition, SpecialAnswer } from '../core/answers'
import { field } from '../core/fields'
import { saveFile } from '../core/files'
import { kindOfType, typeOfBytes } from '../core/fileTypes'
import { refuse, route } from '../core/route'
import { adsRoute, askedProject } from './adsRoute'
import { addCreative, creativeCode, creativeRecord, shownCreatives } from './creativeFacts'
import { CREATIVE_TYPES, creativeFile } from './creativeFiles'

const FILTERS = {
  archived: field.flag().default(false),
  project_id: field.id().optional(),
  kind: field.oneOf(['video', 'image']).optional(),
}
const CHANGE = {
  title: field.text(120).optional(),
  project_id: field.maybe(field.id()),
  archived: field.flag().optional(),
}
const UPLOAD = { title: field.cut(120), project_id: field.maybe(field.id()) }
const PREVIEW_SCALE = 0.4

export default [
  adsRoute('GET /api/adshub/creatives', { query: FILTERS }, (call) => {
    const { archived, project_id, kind } = call.query
    const items = shownCreatives(call)
      .filter((one) => one.archived === archived && (!kind || one.kind === kind))
      .filter((one) => !project_id || one.project_id === project_id)
      .sort((one, other) => other.id - one.id)
    return { items: items.map((one) => creativeRecord(call.store, one)) }
  }),

  adsRoute('PATCH /api/adshub/creatives/:id', { body: CHANGE }, (call) => {
    const { store, body, params } = call
    const creative =
      shownCreatives(call).find(({ id }) => id === Number(params.id)) ?? refuse(404, 'Креатив не знайдено')
    if (body.project_id != null && body.project_id !== creative.project_id) askedProject(call, body.project_id)
    return creativeRecord(store, store.creative.put({ ...creative, ...body }))
  }),

  adsRoute('POST /api/adshub/creatives/upload', { body: UPLOAD, maxMb: VIDEO_LIMIT_MB + 1 }, (call) => {
    const { store, body, at } = call
    const sent = call.upload.needFile('file')
    const project_id = body.project_id ? askedProject(call, body.project_id).id : null
    const type = typeOfBytes(sent.bytes)
    if (!(type in CREATIVE_TYPES)) refuse(415, 'Лише відео MP4/MOV/WEBM або фото JPEG/PNG/WEBP')
    const kind = kindOfType(type) === 'video' ? 'video' : 'image'
    const maxMb = kind === 'video' ? VIDEO_LIMIT_MB : PHOTO_LIMIT_MB
    // A picture or a player sends no token.
    const { url, size } = saveFile(store, sent, { accept: [kind], maxMb, readers: 'public' }, at)
    return creativeRecord(store, addCreative(store, { kind, url, title: body.title, project_id, size_bytes: size }, at))
  }),

  route('GET /api/ad-pictures/:code', { right: 'public', query: { small: field.flag().default(false) } }, (call) => {
    const { store, target } = call.openCode('adPicture', call.params.code) ?? refuse(404, 'Файл не знайдено')
    const creative = store.creative.get(target) ?? refuse(404, 'Файл не знайдено')
    const { read } = creativeFile(store, creative, call.query.small ? PREVIEW_SCALE : 1)
    return new SpecialAnswer(async (reply) =>
      reply
        .type('image/jpeg')
        .header('cache-control', 'public, max-age=31536000, immutable')
        .header('content-disposition', contentDisposition(`${creativeCode(target)}.jpg`, true))
        .send(await read()),
    )
  }),
]
