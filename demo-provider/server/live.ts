/** Live events: every signed-in browser holds one socket and says whose it is. */
import type { Server as HttpServer } from 'node:http'
import { Server } from 'socket.io'
import { sessionOf } from './sessions'
import type { World } from './world'

/** Kept on the process: a change of these files must not lose the open sockets. */
const held = globalThis as { demoProviderSockets?: Server }

export function sockets(server: HttpServer) {
  held.demoProviderSockets = new Server(server, { destroyUpgrade: false, cors: { origin: true, credentials: true } })
  held.demoProviderSockets.on('connection', (socket) => {
    socket.on('login', ({ token }: { token?: string } = {}) => {
      const login = sessionOf(token ?? '')?.login
      if (!login) return
      for (const room of socket.rooms) if (room !== socket.id) void socket.leave(room)
      socket.data.logins = (socket.data.logins ?? 0) + 1
      void socket.join(login)
    })
  })
}

export const sendEvent = ({ login }: Pick<World, 'login'>, name: string, payload: unknown = {}) =>
  held.demoProviderSockets?.to(login).emit('zorun_event', { name, payload })

/** Open sockets of a login and how many "login" messages each has sent. */
export async function openSockets(login: string) {
  const open = (await held.demoProviderSockets?.in(login).fetchSockets()) ?? []
  return open.map(({ id, data }) => ({ id, logins: Number((data as { logins?: number }).logins) }))
}
