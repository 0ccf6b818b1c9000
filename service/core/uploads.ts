import type { FastifyInstance, FastifyRequest } from 'fastify'
import { refuse } from './refusal'

export interface UploadedFile {
  field: string
  name: string
  type: string
  bytes: Buffer
}

/** The body of a `multipart/form-data` request. */
export class Upload {
  readonly fields: Record<string, string> = {}
  readonly files: UploadedFile[] = []

  /** The file of this field, or the only one. */
  file(field?: string): UploadedFile | undefined {
    return field ? this.files.find((one) => one.field === field) : this.files[0]
  }
  needFile(field?: string): UploadedFile {
    return this.file(field) ?? refuse(422, 'Оберіть файл')
  }
}

export function readUploads(app: FastifyInstance) {
  app.addContentTypeParser(
    'multipart/form-data',
    { parseAs: 'buffer' },
    async (request: FastifyRequest, body: Buffer) => {
      const type = request.headers['content-type'] ?? ''
      const upload = new Upload()
      for (const [field, value] of await formOf(body, type))
        if (typeof value === 'string') upload.fields[field] = value
        else
          upload.files.push({
            field,
            name: value.name,
            type: value.type,
            bytes: Buffer.from(await value.arrayBuffer()),
          })
      return upload
    },
  )
}

async function formOf(body: Buffer, type: string) {
  try {
    return await new Response(new Uint8Array(body), { headers: { 'content-type': type } }).formData()
  } catch {
    throw Object.assign(new Error('Некоректний запит'), { statusCode: 400 })
  }
}
