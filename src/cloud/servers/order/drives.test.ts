import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { h, ref } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { createVuetify } from 'vuetify'
import { provideBillingPeriod } from '@/cloud/console'
import { allBuilt } from '@/uikit/browser/turns'
import { fakeBackend } from '@/session/fakeBackend'
import CloudServersCreateNetworkDrives from './CloudServersCreateNetworkDrives.vue'
import type { DriveItem } from './driveItems'

enableAutoUnmount(afterEach)

test('the drive block takes five of the usable drives at most, and drops them with their region', async () => {
  const drive = (id: string, status = 'RUNNING') => ({ id, status, region: 'ru1' })
  await fakeBackend({ '/v1/cloud': { service: [drive('gone', 'REMOVING'), ...[...'abcdef'].map((id) => drive(id))] } })
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  const regionId = ref('ru1')
  const selected = ref<DriveItem[]>([])
  const block = () =>
    h(CloudServersCreateNetworkDrives, {
      regionId: regionId.value,
      modelValue: selected.value,
      'onUpdate:modelValue': (drives) => (selected.value = drives),
    })
  const view = mount(
    { setup: () => (provideBillingPeriod(), block) },
    { global: { plugins: [router, createVuetify()] } },
  )
  await allBuilt()
  const select = view.findComponent({ name: 'VSelect' })
  await vi.waitFor(() => expect(select.props('items')).toHaveLength(6))

  await select.setValue(['gone', ...'abcdef'])
  expect(selected.value.map(({ id }) => id)).toEqual([...'abcde'])
  expect(view.text()).toContain('Выбрано 5/5')
  expect(select.props('items')).toMatchObject([...'abcdef'].map((id) => ({ props: { disabled: id === 'f' } })))

  regionId.value = 'kz1'
  await vi.waitFor(() => expect(selected.value).toEqual([]))
})
