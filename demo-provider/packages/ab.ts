/*
 * Keeps the experiment state of each account: at first variant A for an odd id and B for an even
 * one, until saveState replaces the whole state.
 */
import { AbServiceHttpClient } from '@/service-definitions/ab.v1'
import { implement } from '../server/implement'
import { worldState } from '../server/world'

const experiments = worldState<{ state: unknown }>(({ id }) => ({ state: { 'main-page': id % 2 ? 'A' : 'B' } }))

export default implement(AbServiceHttpClient, {
  getScheme: () => ({ scheme: { 'main-page': ['A', 'B'] } }),
  getState: (_, world) => experiments(world),
  saveState: ({ state }, world) => Object.assign(experiments(world), { state }),
})
