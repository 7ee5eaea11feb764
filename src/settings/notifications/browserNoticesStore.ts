import { computed } from 'vue'
import { RefusalError } from '@/core/errors/refusals'
import { isNative } from '@/core/native/native'
import { useCustomerStore } from '@/session/customer'
import { usePushNotificationsStore } from '@/session/push'
import { defineTopicStore } from '@/session/topicStore'

const ignore = () => {}

/** Sound and push messages. One request carries both, so they are saved in turn, each on top of what is stored. */
export const useBrowserNoticesStore = defineTopicStore('browserNotices', (topic) => {
  const customerStore = useCustomerStore()
  const push = usePushNotificationsStore()
  const inTurn = topic.queue()
  const stored = () => customerStore.customer.getNotifySettings()

  async function save(edited: Partial<ReturnType<typeof stored>>) {
    await topic.unlessLeft(customerStore.loadCustomer({ force: true }))
    const wanted = { ...stored(), ...edited }
    try {
      await topic.unlessLeft(customerStore.setNotifySettings(wanted))
    } catch (error) {
      await customerStore.reloadCustomer(true) // perhaps only the reply was lost
      throw error
    }
    // The service refuses by naming the settings that stay.
    if (stored().mode !== wanted.mode || stored().sound !== wanted.sound) throw new RefusalError()
  }

  async function disablePush() {
    // A phone's token is withdrawn only while the account still wants messages.
    if (isNative()) await topic.unlessLeft(push.unsetToken().catch(ignore))
    try {
      await save({ mode: 'disabled' })
    } catch (error) {
      if (isNative()) await push.setToken().catch(ignore)
      throw error
    }
    await push.unsetToken().catch(ignore)
  }

  async function enablePush() {
    await save({ mode: 'ask' })
    void push.setToken().catch(ignore) // at the click the account didn't want messages yet
  }

  return {
    isSoundOn: computed(() => stored().sound),
    isPushOn: computed(() => stored().mode === 'ask'),
    setSound: (sound: boolean) => inTurn(() => save({ sound })),
    setPush: (isOn: boolean) => inTurn(() => (isOn ? enablePush() : disablePush())),
  }
})
