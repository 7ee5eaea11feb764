import { once } from 'node:events'
import { createServer } from 'node:net'

/** A port that nobody listens on: a server that is running already may serve somebody else's build. */
export async function freePort() {
  const server = createServer().listen(0)
  await once(server, 'listening')
  const { port } = server.address()
  await once(server.close(), 'close')
  return port
}
