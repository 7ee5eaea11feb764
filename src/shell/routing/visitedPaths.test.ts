import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { createRouter, createWebHistory } from 'vue-router'
import { useGoBack } from './visitedPaths'

it.each([
  [['/domains?a=1', '/sites/list'], 'back'],
  [['/sites', '/sites/list?b=1'], '/main?b=1'],
  [['/sitesmap', '/sites'], 'back'],
  [['/sites?b=1'], '/main?b=1'],
])('from %j the way back is %s', async (visited, way) => {
  history.replaceState(null, '', '/')
  const router = createRouter({ history: createWebHistory(), routes: [{ path: '/:path(.*)*', component: {} }] })
  await router.replace(visited[0])
  if (visited[1]) await router.push(visited[1])
  const back = vi.spyOn(router, 'back').mockImplementation(() => {})

  const app = createApp({}).use(router)
  app.runWithContext(useGoBack).goBack()
  if (way === 'back') expect(back).toHaveBeenCalled()
  else await vi.waitFor(() => expect(router.currentRoute.value.fullPath).toBe(way))
})
