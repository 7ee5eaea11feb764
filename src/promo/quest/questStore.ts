/*
 * Loads which quest tasks are solved and submits projects for checking. Solved tasks come from two
 * places, the loaded progress and the successes on this page, and completedTaskIds joins them.
 * Submitting merges the project's components into one request and returns the verdict, which may
 * also be a negative one.
 */
import { computed } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { attempt } from '@/core/changes/outcome'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { Ny2027ServiceHttpClient, type SubmitExerciseResponse } from '@/service-definitions/promo.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { toRequestField, type ProjectComponent } from './components'
import { taskList, type Ny2027Task, type Ny2027TaskType } from './tasks'

/**
 * A verdict is a success, a list of component errors or a ddos part; an answer with none of them
 * says nothing about the project.
 */
const isVerdict = (answer?: SubmitExerciseResponse) => answer?.success || answer?.component_errors || answer?.ddos

/** Which of the quest's tasks the customer has solved. */
export const useNy2027Promo = defineTopicStore('ny2027-promo', (topic) => {
  const service = createServiceClient(Ny2027ServiceHttpClient)

  async function readSolved(options: RequestOptions) {
    const { exercise = [] } = await service.getExerciseCompleted({}, options)
    const solved = exercise.map(({ exercise_type }) => exercise_type)
    // Goes from the service's exercise names to the task types used here, and drops exercises that
    // taskList doesn't know.
    return new Set(taskList.filter((task) => solved.includes(task.exercise)).map(({ type }) => type))
  }
  const progress = topic.resource({ empty: () => new Set<Ny2027TaskType>(), read: readSolved })
  /** Solved on this page: known also if the progress could not be loaded. */
  const solvedHere = topic.state((): Ny2027TaskType[] => [])

  const completedTaskIds = computed(() => new Set([...progress.data, ...solvedHere.value]))

  // The failure is handled here, so a caller that waits for the promise learns that loading has
  // ended, not whether it worked.
  const loadCompletedTasks = () =>
    attempt(() => progress.load(), { failure: t('Не удалось загрузить прогресс новогодней акции') }).catch(
      GlobalErrorHandler.handleError,
    )

  async function submit(task: Ny2027Task, project: ProjectComponent[]) {
    // Each component adds a field of its own beside the exercise type.
    const request = Object.assign({ exercise_type: task.exercise }, ...project.map(toRequestField))
    /** Whether it was this project that has solved the task: nobody can tell if it was solved before. */
    const isSolvedNow = async () =>
      !completedTaskIds.value.has(task.type) &&
      (await readSolved(freshReadOptions())).has(task.type) && { success: true }
    async function send() {
      const answer = await service.submitExercise(request)
      // An answer without a verdict is passed on as undefined, so that accept doesn't take it for
      // a result.
      return accept(Promise.resolve({ verdict: isVerdict(answer) ? answer : undefined }), 'verdict')
    }
    const failure = t('Не удалось проверить задание. Попробуйте ещё раз')
    const verdict = await topic.unlessLeft(
      attempt<SubmitExerciseResponse>(send, { done: isSolvedNow, doubt: failure, failure }),
    )
    // Solving a task twice adds it twice, which does no harm: completedTaskIds is a Set.
    if (verdict.success) solvedHere.value.push(task.type)
    return verdict
  }

  return {
    completedTaskIds,
    completedTasksLoading: computed(() => progress.isFetching),
    loadCompletedTasks,
    submit,
  }
})
