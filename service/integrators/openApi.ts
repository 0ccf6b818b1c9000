import { z } from 'zod'
import { route } from '../core/route'
import type { KeyRoute } from './keyRoute'

const schemaOf = (fields: z.ZodType, io: 'input' | 'output') =>
  z.toJSONSchema(fields, {
    io,
    target: 'openapi-3.0',
    unrepresentable: 'any',
    // What stands for an unreadable value is nothing that a caller may leave out.
    override: ({ zodSchema, jsonSchema }) => {
      if (zodSchema._zod.def.type === 'catch') delete jsonSchema.default
    },
  })

const ERROR = z.object({ error: z.object({ code: z.string(), message: z.string() }) })
const TEXT = { type: 'string' }
const asJson = (schema: object) => ({ 'application/json': { schema } })

function operationOf({ method, url, summary, body, query, answers }: KeyRoute) {
  const { properties = {}, required = [] } = query ? schemaOf(query, 'input') : {}
  return {
    summary,
    parameters: [
      ...[...url.matchAll(/:(\w+)/g)].map(([, name]) => ({ name, in: 'path', required: true, schema: TEXT })),
      ...Object.entries(properties).map(([name, schema]) => {
        return { name, in: 'query', required: required.includes(name), schema }
      }),
      ...(method === 'POST' ? [{ name: 'Idempotency-Key', in: 'header', schema: { ...TEXT, maxLength: 128 } }] : []),
    ],
    ...(body && { requestBody: { required: true, content: asJson(schemaOf(body, 'input')) } }),
    responses: {
      200: { description: 'Успіх', content: asJson(schemaOf(answers, 'output')) },
      default: { description: 'Помилка', content: asJson({ $ref: '#/components/schemas/Error' }) },
    },
  }
}

/** Describes these methods from their own declarations, so it promises nothing else than they do. */
export const openApiRoute = (methods: readonly KeyRoute[]) =>
  route('GET /api/v1/openapi.json', { right: 'public' }, ({ origin }) => {
    const paths: Record<string, object> = {}
    for (const one of methods) {
      const path = one.url.replace(/:(\w+)/g, '{$1}')
      paths[path] = { ...paths[path], [one.method.toLowerCase()]: operationOf(one) }
    }
    return {
      openapi: '3.0.3',
      info: { title: 'API Kordyx для інтеграторів', version: '1' },
      servers: [{ url: origin }],
      security: [{ bearer: [] }, { header: [] }],
      components: {
        schemas: { Error: schemaOf(ERROR, 'output') },
        securitySchemes: {
          bearer: { type: 'http', scheme: 'bearer' },
          header: { type: 'apiKey', in: 'header', name: 'X-Api-Key' },
        },
      },
      paths,
    }
  })
