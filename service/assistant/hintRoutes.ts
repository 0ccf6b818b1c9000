import { route } from '../core/route'
import { setupHintsOf } from './setupHints'

export default [route('GET /api/me/setup-status', { right: 'member' }, (call) => ({ hints: setupHintsOf(call) }))]
