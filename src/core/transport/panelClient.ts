import type { Observable } from 'rxjs'
import { toFormBody } from '@/service-definitions/encoding'
import { requestDefaults } from './apiConfig'
import { legacyOrigin } from './apiSettings'
import { ObservableHttpClient, type StreamOptions } from './streams'

/** Methods of the older panel by their address; a reply with `error_code` fails with `AjaxJClientRequestError`. */
export class AjaxJClient {
  readonly #client = new ObservableHttpClient({ defaultConfig: () => requestDefaults(true) })

  /** `parameters`: a record, or form text. */
  request<Reply = unknown>(path: string, parameters?: object | string, options?: StreamOptions): Observable<Reply> {
    const body = typeof parameters === 'object' ? toFormBody(parameters) : parameters
    return this.#client.post<Reply>(legacyOrigin() + path, body, options)
  }
}
