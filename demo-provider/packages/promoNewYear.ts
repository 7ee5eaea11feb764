/** The quest of 2027 and the rankings of 2025. */
import { NewYear2025ServiceHttpClient } from '@/service-definitions/newYear2025.legacy'
import {
  Ny2027ServiceHttpClient,
  type ComponentType,
  type ExerciseType,
  type SubmitExerciseRequest,
} from '@/service-definitions/promo.v1'
import { customer } from '../account/customer'
import { implement } from '../server/implement'
import { worldState } from '../server/world'

/**
 * The names of the parts double as field names of the request, so a part counts as chosen when the
 * field of that name is filled.
 */
type Part = Exclude<keyof SubmitExerciseRequest, 'exercise_type'>

/**
 * Being a set, it lists an exercise once however often it is solved, in the order of the first
 * solutions.
 */
const solved = worldState(() => new Set<ExerciseType>())

/** The parts that a project needs beside a server. */
const needs: Partial<Record<ExerciseType, Part[]>> = {
  SCENARIO_TYPE_ONLINE_LEARNING_PLATFORM: ['s3', 'dbaas', 'backups'],
  SCENARIO_TYPE_ECOMMERCE_SALE: ['cdn', 'dbaas', 'backups'],
  SCENARIO_TYPE_INTERNAL_PORTAL_CRM: ['vpn', 'backups'],
  SCENARIO_TYPE_VIDEO_STREAMING_SERVICE: ['s3', 'cdn', 'ipv6'],
  SCENARIO_TYPE_MOBILE_APP_BACKEND: ['bandwidth', 'ipv6', 'dbaas', 'backups'],
}

/**
 * Partial by its type, yet submitExercise relies on an entry for server_compute and for every part
 * named in needs. A new part there needs a line here too.
 */
const whenMissing: Partial<Record<Part, { component_type: ComponentType; message?: string }>> = {
  server_compute: { component_type: 'COMPONENT_TYPE_SERVER_COMPUTE', message: 'Проекту не на чем работать' },
  s3: { component_type: 'COMPONENT_TYPE_S3', message: 'Негде хранить видео' },
  dbaas: { component_type: 'COMPONENT_TYPE_DBAAS', message: 'Нужна управляемая база данных' },
  bandwidth: { component_type: 'COMPONENT_TYPE_BANDWIDTH', message: 'Нужен канал связи' },
  cdn: { component_type: 'COMPONENT_TYPE_CDN', message: 'Файлы нужно раздавать через CDN' },
  ipv6: { component_type: 'COMPONENT_TYPE_IPV6', message: 'Часть пользователей не сможет подключиться' },
  backups: { component_type: 'COMPONENT_TYPE_BACKUPS' },
  vpn: { component_type: 'COMPONENT_TYPE_UNSPECIFIED', message: 'Данные доступны из интернета' },
}

/**
 * The customer's own numbers, spread into the reply next to the nickname; they are shown only to
 * customers with a hosting plan.
 */
const standing = { promo_plan: 'Zorun Pro', promo_balance: 18_400, amount_to_next_rank: 250, percentage: 72, rank: 2 }

export default [
  ...implement(Ny2027ServiceHttpClient, {
    getExerciseCompleted: (_, world) => ({ exercise: [...solved(world)].map((exercise_type) => ({ exercise_type })) }),
    submitExercise(project, world, call) {
      // A server is required for every project and is checked first. An exercise type without an
      // entry in needs ends in call.fail(400) before anything is compared.
      const parts: Part[] = ['server_compute', ...(needs[project.exercise_type] ?? call.fail(400))]
      // A part that is present adds nothing, a missing one adds its message. A shop sale with a
      // server and a cdn but nothing else yields two errors, for dbaas and then backups.
      const errors = parts.flatMap((part) => (project[part] ? [] : whenMissing[part]!))
      // Missing parts have to be answered first: the check of the cores below reads server_compute
      // without asking whether it is there.
      if (errors.length) return { component_errors: { errors } }
      // The shop's rush is too much for the smallest server.
      if (project.exercise_type === 'SCENARIO_TYPE_ECOMMERCE_SALE' && project.server_compute!.cpu_cores < 4)
        return { ddos: {} }
      // Reached only when all the parts are there and the server is strong enough, so a failed
      // attempt never shows among the completed exercises.
      solved(world).add(project.exercise_type)
      return { success: true }
    },
  }),
  ...implement(NewYear2025ServiceHttpClient, {
    getLeaderboards: (_, world) => ({
      result: {
        customer:
          customer(world).plan.group === 'hosting' ? { hosting: { ...standing, nickname: 'Снежный барс' } } : {},
        hosting: {
          data: {
            10: { rank: 2, nickname: 'Снежный барс', players_number: 3 },
            2: { rank: 1, nickname: 'Полярная сова', players_number: 1 },
            a: { rank: 3, nickname: 'Северный олень', players_number: 6 },
          },
          leaderboard_members: 10,
        },
        partner: { data: {}, leaderboard_members: 0 },
      },
    }),
  }),
]
