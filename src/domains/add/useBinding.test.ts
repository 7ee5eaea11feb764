import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { useVpsListStore } from '@/cloud/servers'
import { useBinding } from './useBinding'

test('a domain can lead to the IPv4 address of a server, and not to its IPv6 subnet', () => {
  setActivePinia(createPinia())
  useVpsListStore().vpsList = [
    { id: 'a', slug: 'a', display_name: 'Both', additional_ip_address: ['2001:db8:e::/64', '192.0.2.9'] },
    { id: 'b', slug: 'b', display_name: 'Without', additional_ip_address: ['2001:db8:f::/64'] },
  ]
  const servers = useBinding().options.filter(({ linkType }) => linkType === 'a_record')
  expect(servers).toMatchObject([{ title: 'Both (192.0.2.9)', target: '192.0.2.9' }])
})
