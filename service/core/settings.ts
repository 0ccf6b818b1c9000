import path from 'node:path'
import { isTestMode } from './clock'

export const HOST = process.env.HOST || '127.0.0.1'
export const PORT = Number(process.env.PORT || 4300)
/** Where others reach it, when a proxy stands before it: "https://crm.example.com". */
export const ORIGIN = (process.env.ORIGIN || '').replace(/\/+$/, '')
export const DATA_DIR = path.resolve(process.env.DATA_DIR || 'data')
export const DEMO_PASSWORD = process.env.DEMO_PASSWORD || 'kordyx-demo'
/** Everybody can read the usual one in the README. */
export const isDemoPasswordKnown = !process.env.DEMO_PASSWORD
/** Scripts on this machine have no terminal to take the key from. */
export const isEntryOpen = isTestMode || process.env.ENTRY_KEY === 'off'
