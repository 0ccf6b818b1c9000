import type { FastifyInstance } from 'fastify'
import type { Due } from './due'
import type { Listener } from './events'
import type { OutsideForm } from './outside'
import type { Route } from './route'
import type { Seed } from './seed'
import type { Records } from './store'

/** All that one subsystem brings to the service. Each folder has one, entered in modules.ts. */
export interface Module {
  routes: readonly Route[]
  seeds?: readonly Seed[]
  /** The events that it hears. */
  listeners?: readonly Listener[]
  /** What happens by itself as time passes. */
  due?: readonly Due[]
  /** Its forms on the page /outside. */
  outside?: readonly OutsideForm[]
  /** For what is no request and answer: a socket. */
  attach?: (app: FastifyInstance, records: Records) => void
}
