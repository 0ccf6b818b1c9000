import path from 'node:path'

export const HOST = process.env.HOST || '127.0.0.1'
/** Only people at this very machine can reach the service. */
export const isLocal = ['127.0.0.1', 'localhost', '::1'].includes(HOST)
export const PORT = Number(process.env.PORT || 4300)
export const DATA_DIR = path.resolve(process.env.DATA_DIR || 'data')
/** Everybody knows the usual one, so it is good for this machine alone. */
export const DEMO_PASSWORD = process.env.DEMO_PASSWORD || (isLocal ? 'kordyx-demo' : '')
