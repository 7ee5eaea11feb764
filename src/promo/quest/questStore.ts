import { computed } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { failsAs } from '@/core/errors/lostReply'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { Ny2027ServiceHttpClient } from '@/service-definitions/promo.v1'
import { defineTopicStore } from '@/session/topicStore'
import { toRequestField, type ProjectComponent } from './components'
import { taskList, type Ny2027Task, type Ny2027TaskType } from './tasks'

/** Which of the quest's tasks the customer has solved. */
export const useNy2027Promo = defineTopicStore('ny2027-promo', (topic) => {
  const service = createServiceClient(Ny2027ServiceHttpClient)

  const progress = topic.resource({
    empty: () => new Set<Ny2027TaskType>(),
    async read(options) {
      const { exercise = [] } = await service.getExerciseCompleted({}, options)
      const solved = exercise.map(({ exercise_type }) => exercise_type)
      return new Set(taskList.filter((task) => solved.includes(task.exercise)).map(({ type }) => type))
    },
  })
  /** Known for sure, also where the progress could not be loaded. */
  const solvedHere = topic.state((): Ny2027TaskType[] => [])

  const loadCompletedTasks = () =>
    progress
      .load()
      .catch(failsAs(t('Не удалось загрузить прогресс новогодней акции')))
      .catch(GlobalErrorHandler.handleError)

  async function submit(task: Ny2027Task, project: ProjectComponent[]) {
    const request = Object.assign({ exercise_type: task.exercise }, ...project.map(toRequestField))
    const verdict = await topic
      .unlessLeft(service.submitExercise(request))
      .catch(failsAs(t('Не удалось проверить задание. Попробуйте ещё раз')))
    if (verdict.success) solvedHere.value.push(task.type)
    return verdict
  }

  return {
    completedTaskIds: computed(() => new Set([...progress.data, ...solvedHere.value])),
    completedTasksLoading: computed(() => progress.isFetching),
    loadCompletedTasks,
    submit,
  }
})
