import { defineStore } from 'pinia'
import { computed } from 'vue'
import { useCustomerStore } from '@/session/customer'
import { settings } from '@/config'
import { PHP_BINARY_PATH_PREFIX, PHP_VERSIONS } from './hostingConstants'

/** "web2*" stands for every server whose name begins so. */
const isNamed = (server: string, pattern: string) =>
  pattern.endsWith('*') ? server.startsWith(pattern.slice(0, -1)) : server === pattern

/** Whether a server offers a PHP version; the first refusal decides. */
export const phpVersionServerRules: ((version: string, server: string) => boolean)[] = [
  (version, server) => version < '8.1' || !settings.serversWithoutNewPhp.some((pattern) => isNamed(server, pattern)),
]

const freeVersions = ['5.6', '7.0', '7.1', '7.4', '8.3']
const onlyForCgi = ['4.4', '5.4', '5.5']

/** What the account's server offers, the newest first. */
export const useServerStore = defineStore('server', () => {
  const { customer } = useCustomerStore()

  const availablePhpVersions = computed(() => {
    const server = customer.getServerName()
    return PHP_VERSIONS.filter((version) => phpVersionServerRules.every((rule) => rule(version, server))).reverse()
  })
  /** The versions that PHP has as a module of Apache, not as CGI. */
  const availablePhpVersionsApacheModule = computed(() =>
    availablePhpVersions.value.filter((version) =>
      customer.isFreeHosting() ? freeVersions.includes(version) : !onlyForCgi.includes(version),
    ),
  )
  const availablePhpBinaries = computed(() =>
    availablePhpVersions.value.map((version) => ({ file: PHP_BINARY_PATH_PREFIX + version, version })),
  )

  return { availablePhpVersions, availablePhpVersionsApacheModule, availablePhpBinaries }
})
