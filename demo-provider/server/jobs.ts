/** Whatever takes the provider a while. A job ends by itself, or at once through the test control `endJobs`. */
import { worldState, type World } from './world'

export interface Job {
  readonly isRunning: boolean
  /** Ends it now, with its result. */
  end(): void
  /** Ends it without its result. */
  cancel(): void
}

const running = worldState(() => new Set<Job>())
/** How many have ended by themselves. */
export const lapsedJobs = worldState(() => ({ count: 0 }))

/**
 * `server.status = 'STARTING'; startJob(world, 8_000, () => (server.status = 'RUNNING'))`.
 * A job of several stages starts the next one in its `result`.
 */
export function startJob(world: World, ms: number, result: () => void = () => {}): Job {
  const jobs = running(world)
  const job: Job = {
    get isRunning() {
      return jobs.has(job)
    },
    end() {
      if (!job.isRunning) return
      job.cancel()
      result()
    },
    cancel() {
      clearTimeout(timer)
      jobs.delete(job)
    },
  }
  const timer = setTimeout(() => {
    lapsedJobs(world).count++
    try {
      job.end()
    } catch (error) {
      console.error('[demo provider] a job failed:', error) // nobody else would catch it, and the process would end
    }
  }, ms).unref()
  jobs.add(job)
  return job
}

/** In the order in which they were started. Stages that these start keep running. */
export const runningJobs = (world: World) => [...running(world)]
