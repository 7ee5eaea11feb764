import { computed, type Ref } from 'vue'
import type { ServiceInstance } from '@/service-definitions/microserviceProtected.v1'

export function useServiceStatus(instance: Readonly<Ref<ServiceInstance | undefined>>) {
  const isRestarting = computed(() => instance.value?.need_reload === true)
  const isRecreating = computed(() => instance.value?.need_recreate === true)
  const isStopping = computed(() => instance.value?.need_delete === true)
  const restsIn = (...statuses: ServiceInstance['status'][]) =>
    computed(
      () =>
        !isRestarting.value && !isRecreating.value && !isStopping.value && statuses.includes(instance.value?.status),
    )

  return {
    isRestarting,
    isRecreating,
    isStopping,
    isStarting: restsIn('NEW', 'PENDING', 'CREATED'),
    isRunning: restsIn('RUNNING'),
    isStopped: restsIn('STOPPED'),
  }
}
