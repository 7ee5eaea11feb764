import { nextTick } from 'vue'
import { nextTask } from './nextTask'

/** In ms: a fast device builds many pieces in one task, a phone one or two. */
const taskLength = 8

const waiting: (() => void)[] = []
let building: Promise<void> | undefined

/**
 * Calls back when the next piece of a page may be built; between two tasks the browser hears taps and draws. The last request
 * comes first: a piece gets all that it holds before the one below it begins.
 */
export function takeTurn(build: () => void) {
  waiting.push(build)
  building ??= giveTurns()
}

async function giveTurns() {
  while (waiting.length) {
    await nextTask()
    const end = performance.now() + taskLength
    do {
      waiting.pop()!()
      await nextTick()
    } while (waiting.length && performance.now() < end)
  }
  building = undefined
}

/** Resolves once nothing waits for its turn. */
export async function allBuilt() {
  await nextTick() // what has just changed asks for its turn only when it is drawn
  await building
}
