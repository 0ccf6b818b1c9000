/*
 * Builds the OpenAPI description of the integrators' methods from the same field declarations that
 * check their requests. The document is put together anew for each call, with the caller's origin
 * as its server, and it can be read without a key.
 */
import { z } from 'zod'
import { type Route, route } from '../core/route'

/**
 * Input mode describes what a caller sends, so a field with a default is not required. A type that
 * JSON Schema cannot express becomes an open schema instead of throwing.
 */
const schemaOf = (fields: z.ZodType) =>
  z.toJSONSchema(fields, { io: 'input', target: 'openapi-3.0', unrepresentable: 'any' })

function operationOf({ body, query }: Route) {
  const parameters = Object.entries((query && schemaOf(query).properties) ?? {})
  return {
    parameters: parameters.map(([name, schema]) => ({ name, in: 'query', schema })),
    requestBody: body && { required: true, content: { 'application/json': { schema: schemaOf(body) } } },
    responses: { 200: { description: 'Успіх' }, default: { description: 'Помилка: {"error": {"code", "message"}}' } },
  }
}

/** Describes these methods from their own declarations, so it promises none that this service lacks. */
export const openApiRoute = (methods: readonly Route[]) =>
  route('GET /api/v1/openapi.json', { right: 'public' }, ({ origin }) => {
    const paths: Record<string, object> = {}
    // Methods on one address share an entry: the spread keeps the GET of `/api/v1/stock` when its
    // POST is added.
    for (const one of methods) paths[one.url] = { ...paths[one.url], [one.method.toLowerCase()]: operationOf(one) }
    return {
      openapi: '3.0.3',
      info: { title: 'API Kordyx для інтеграторів', version: '1' },
      servers: [{ url: origin }],
      security: [{ bearer: [] }, { header: [] }],
      components: {
        securitySchemes: {
          bearer: { type: 'http', scheme: 'bearer' },
          header: { type: 'apiKey', in: 'header', name: 'X-Api-Key' },
        },
      },
      paths,
    }
  })
